/** The part of the package that the app uses. It brings no types of its own. */
declare module 'xcode' {
  interface Project {
    parseSync(): this;
    writeSync(): string;
    findPBXGroupKey(group: { path: string }): string | undefined;
    getFirstTarget(): { uuid: string; firstTarget: { name: string } };
    hasFile(path: string): object | false;
    addResourceFile(
      path: string,
      options: { target: string; lastKnownFileType: string },
      group: string,
    ): object | false;
    removeResourceFile(path: string, options: { target: string }, group: string): object;
    /** Without a configuration, changes the property in all configurations of the target. */
    updateBuildProperty(
      name: string,
      value: string,
      configuration: string | undefined,
      target: string,
    ): void;
  }
  const xcode: { project(path: string): Project };
  export default xcode;
}
