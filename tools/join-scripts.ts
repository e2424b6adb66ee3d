import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { rolldown, type RolldownOutput } from 'rolldown';

/** What a launch opens: the page of a signed-out user or of a signed-in one, and soon after it the rest. */
const FIRST = {
  landing: /^tutorial\.page/,
  home: /^(tabs\.page|home\.page|side-menu)/,
  companions: /^(companions|school-contact|language-button|alert-controller|errors\.page|p-)/,
};

/**
 * Pieces that many later pages use come together, if they are no larger than this with all that they
 * need. A larger one is loaded by those pages alone that use it.
 */
const SMALL = 10_000;

/** The scripts of every start, most of which runs at once. */
const RUN_AT_ONCE = /^(main|first|home|landing)-/;

/**
 * Chromium compiles a function when it is first called, and so most of a slow phone's start. With
 * this first line it compiles the whole script beside the page, while it arrives.
 */
const COMPILE_AHEAD = '//# allFunctionsCalledOnLoad\n';

/** What the two likely first screens are made of, by their addresses. */
const SCREENS = { '/tabs': /^(tabs|home)\.page/, '/tutorial': /^tutorial\.page/ };

/** Elements of the kit bring the looks of both phones; this app wears one, on either. */
const IOS_STYLES = /\bios:(?:`[^`]*`|"(?:[^"\\]|\\.)*")(?=,md:["`])/g;

/**
 * The framework makes two errors while it loads, to serve as marks. To note where an error was made,
 * Chromium reads the whole script again.
 */
const ERRORS_AS_MARKS = /static (IDLE|LOADING)=new \w+\(`\1`\)/g;

/**
 * The builder leaves a file for each piece that some pages share, so that a start would load some
 * fifty. Here the pieces of a start come together, and so do small ones that many later pages use.
 */
export async function joinScripts(folder: string): Promise<void> {
  // A worker is whole by itself.
  const scripts = readdirSync(folder).filter((file) => /^(?!worker-).*\.js$/.test(file));
  const main = scripts.find((file) => file.startsWith('main-'))!;
  const groupOf = new Map<string, string>();
  const small = new Set<string>();
  const bundle = await rolldown({
    input: join(folder, main),
    preserveEntrySignatures: 'allow-extension',
    plugins: [
      {
        name: 'first',
        buildEnd() {
          const ids = [...this.getModuleIds()];
          const withNeeds = (some: string[]) => {
            const all = new Set(some);
            // A set hands out also what is added while it is walked.
            for (const id of all)
              this.getModuleInfo(id)!.importedIds.forEach((one) => all.add(one));
            return [...all];
          };
          for (const [name, files] of Object.entries(FIRST))
            for (const id of withNeeds(ids.filter((one) => files.test(basename(one)))))
              groupOf.set(id, groupOf.has(id) ? 'first' : name);

          const isLater = (id: string) => !groupOf.has(id);
          const sizeOf = (id: string) => this.getModuleInfo(id)!.code!.length;
          for (const id of ids.filter(isLater)) {
            const sizes = withNeeds([id]).filter(isLater).map(sizeOf);
            if (sizes.reduce((sum, size) => sum + size) < SMALL) small.add(id);
          }
        },
      },
    ],
  });
  const { output } = await bundle.generate({
    // Its name follows from those of all others, so it is new whenever one of them is.
    entryFileNames: main,
    // The builder's own hashes would only make each script that names others longer.
    chunkFileNames: ({ name }) => `${name.replace(/-[\w-]{8}$/, '')}-[hash].js`,
    minify: true,
    codeSplitting: {
      includeDependenciesRecursively: false,
      groups: [
        { name: 'main', tags: ['$initial'], priority: 2 },
        { name: (id) => groupOf.get(id) ?? null, debugName: 'first', priority: 1 },
        {
          name: (id) => (small.has(id) ? 'common' : null),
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
      .replace(ERRORS_AS_MARKS, 'static $1=Object.create(this.prototype)');
    const hint = RUN_AT_ONCE.test(file.fileName) ? COMPILE_AHEAD : '';
    writeFileSync(join(folder, file.fileName), hint + code);
  }

  const page = join(folder, 'index.html');
  const names = JSON.stringify(scriptsOfScreens(output, main));
  writeFileSync(
    page,
    readFileSync(page, 'utf8').replace(/(id="screen-scripts">).*?(?=<\/script>)/s, `$1${names}`),
  );
}

/** The files that a screen needs beside the first one, for the page to ask for them at once. */
function scriptsOfScreens(output: RolldownOutput['output'], main: string): object {
  const chunks = output.filter((file) => file.type === 'chunk');
  return Object.fromEntries(
    Object.entries(SCREENS).map(([screen, pages]) => {
      const isOfScreen = (id: string) => pages.test(basename(id));
      const needed = new Set(
        chunks.filter((one) => one.moduleIds.some(isOfScreen)).map((one) => one.fileName),
      );
      // A set hands out also what is added while it is walked.
      for (const name of needed)
        chunks.find((one) => one.fileName === name)?.imports.forEach((one) => needed.add(one));
      needed.delete(main);
      return [screen, [...needed]];
    }),
  );
}
