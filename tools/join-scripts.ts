import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { rolldown, type RolldownOutput } from 'rolldown';

/**
 * Modules that the app needs when it starts: for the page of signed-out users, for the pages of signed-in
 * users, and for what loads soon after both.
 */
const START_GROUPS = {
  landing: /^tutorial\.page/,
  home: /^(tabs\.page|home\.page|side-menu)/,
  companions: /^(companions|school-contact|language-button|alert-controller|errors\.page|p-)/,
};

/**
 * Small modules that many later pages use are joined in the script `common`. A module is small if it and
 * its imports have fewer characters than this. Only pages that need a large module load it.
 */
const SMALL_SIZE = 10_000;

/** The scripts of the first screen. Most of their functions run during the start. */
const FIRST_SCREEN_SCRIPTS = /^(main|first|home|landing)-/;

/**
 * By default, Chromium compiles a function at its first call, which slows down the start. With this first
 * line, it compiles the whole script in another thread while the script is still loading.
 */
const COMPILE_AHEAD = '//# allFunctionsCalledOnLoad\n';

/** The pages that the two most likely first screens consist of, by the address of the screen. */
const SCREENS = { '/tabs': /^(tabs|home)\.page/, '/tutorial': /^tutorial\.page/ };

/** The UI kit's elements contain the styles `ios` and `md`. The app uses only `md`, on iPhones, too. */
const IOS_STYLES = /\bios:(?:`[^`]*`|"(?:[^"\\]|\\.)*")(?=,md:["`])/g;

/**
 * Angular creates two `Error` objects as constants while it loads. For their stack traces, Chromium parses
 * the whole script again, so plain objects replace them.
 */
const ERROR_CONSTANTS = /static (IDLE|LOADING)=new \w+\(`\1`\)/g;

/**
 * Angular's build writes one file for each module that several pages share, so the app would load about
 * fifty files at its start. This joins the modules of the start, and small modules that many later pages use.
 */
export async function joinScripts(folder: string): Promise<void> {
  // Worker scripts import no other scripts.
  const scripts = readdirSync(folder).filter((file) => /^(?!worker-).*\.js$/.test(file));
  const main = scripts.find((file) => file.startsWith('main-'))!;
  const groupOf = new Map<string, string>();
  const smallModules = new Set<string>();
  const bundle = await rolldown({
    input: join(folder, main),
    preserveEntrySignatures: 'allow-extension',
    plugins: [
      {
        name: 'first',
        buildEnd() {
          const ids = [...this.getModuleIds()];
          const withImports = (some: string[]) => {
            const all = new Set(some);
            // The loop also visits ids that are added during the loop.
            for (const id of all)
              this.getModuleInfo(id)!.importedIds.forEach((imported) => all.add(imported));
            return [...all];
          };
          for (const [name, files] of Object.entries(START_GROUPS))
            for (const id of withImports(ids.filter((id) => files.test(basename(id)))))
              groupOf.set(id, groupOf.has(id) ? 'first' : name);

          const isLater = (id: string) => !groupOf.has(id);
          const sizeOf = (id: string) => this.getModuleInfo(id)!.code!.length;
          for (const id of ids.filter(isLater)) {
            const sizes = withImports([id]).filter(isLater).map(sizeOf);
            if (sizes.reduce((sum, size) => sum + size) < SMALL_SIZE) smallModules.add(id);
          }
        },
      },
    ],
  });
  const { output } = await bundle.generate({
    // Angular's name for the main script contains a hash, which changes if any script changes.
    entryFileNames: main,
    // The name already ends with a hash from Angular's build. The new hash replaces it.
    chunkFileNames: ({ name }) => `${name.replace(/-[\w-]{8}$/, '')}-[hash].js`,
    minify: true,
    codeSplitting: {
      includeDependenciesRecursively: false,
      groups: [
        { name: 'main', tags: ['$initial'], priority: 2 },
        { name: (id) => groupOf.get(id) ?? null, debugName: 'first', priority: 1 },
        {
          name: (id) => (smallModules.has(id) ? 'common' : null),
          debugName: 'common',
          minShareCount: 8,
        },
      ],
    },
  });
  await bundle.close();

  scripts.forEach((file) => rmSync(join(folder, file)));
  for (const file of output) {
    if (file.type !== 'chunk') continue;
    const code = file.code
      .replace(IOS_STYLES, 'ios:""')
      .replace(ERROR_CONSTANTS, 'static $1=Object.create(this.prototype)');
    const hint = FIRST_SCREEN_SCRIPTS.test(file.fileName) ? COMPILE_AHEAD : '';
    writeFileSync(join(folder, file.fileName), hint + code);
  }

  const page = join(folder, 'index.html');
  const names = JSON.stringify(scriptsOfScreens(output, main));
  writeFileSync(
    page,
    readFileSync(page, 'utf8').replace(/(id="screen-scripts">).*?(?=<\/script>)/s, `$1${names}`),
  );
}

/** Returns the scripts that each first screen needs besides the main script. `index.html` loads them all at once. */
function scriptsOfScreens(output: RolldownOutput['output'], main: string): object {
  const chunks = output.filter((file) => file.type === 'chunk');
  return Object.fromEntries(
    Object.entries(SCREENS).map(([screen, pages]) => {
      const isOfScreen = (id: string) => pages.test(basename(id));
      const needed = new Set(
        chunks
          .filter(({ moduleIds }) => moduleIds.some(isOfScreen))
          .map(({ fileName }) => fileName),
      );
      // The loop also visits names that are added during the loop.
      for (const name of needed)
        chunks
          .find(({ fileName }) => fileName === name)
          ?.imports.forEach((imported) => needed.add(imported));
      needed.delete(main);
      return [screen, [...needed]];
    }),
  );
}
