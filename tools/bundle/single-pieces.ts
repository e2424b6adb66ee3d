import { existsSync, readFileSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { ApplicationBuilderExtensions } from '@angular/build';
import * as icons from 'ionicons/icons';

type Plugin = NonNullable<ApplicationBuilderExtensions['codePlugins']>[number];

/** How one name of a module that holds or hands on many is had without the others. */
const MODULES: Record<string, (name: string) => string> = {
  'ionicons/icons': (name) =>
    `export const ${name} = ${JSON.stringify(icons[name as keyof typeof icons])};`,
  '@ionic/angular/common': pieceOf('@ionic/angular/common'),
  '@ionic/core/components': pieceOf('@ionic/core/components'),
  // The kit has the same element, and what draws it, in it already.
  'ionicons/components/ion-icon.js': (name) =>
    `export { ${name} } from '@ionic/core/components/ion-icon.js';`,
  // So the kit's tabs take one of its elements.
  '../directives/proxies': pieceOf(
    '../../node_modules/@ionic/angular/dist/standalone/directives/proxies.js',
  ),
};

/**
 * A bundle keeps modules whole: who takes one thing from such a module gets what all pages together
 * take from it. For the first script that would be the forms of every page, for the first page
 * every icon. So each taker gets a module of just the things that he names.
 */
export const singlePieces: Plugin = {
  name: 'single pieces',
  setup({ onResolve, onLoad }) {
    for (const [module, piece] of Object.entries(MODULES)) {
      const namespace = `pieces of ${module}`;
      onResolve({ filter: new RegExp(`^${module}$`) }, ({ importer }) => ({
        path: namesTaken(readFileSync(importer, 'utf8'), module).join(),
        namespace,
        sideEffects: false,
      }));
      onLoad({ filter: /./, namespace }, ({ path }) => ({
        contents: path.split(',').map(piece).join('\n'),
        resolveDir: import.meta.dirname,
      }));
    }
  },
};

/** `import { A, B as C } from 'module'`, `export { A } from 'module'`, `import * as all from 'module'` */
function namesTaken(code: string, module: string): string[] {
  const statements = code.matchAll(
    new RegExp(`(?:\\{([^{}]*)\\}|\\* as (\\w+)) from ["']${module}["']`, 'g'),
  );
  const names = [...statements].flatMap(([, list, all]) =>
    all
      ? [...code.matchAll(new RegExp(`\\b${all}\\.(\\w+)`, 'g'))].map(([, name]) => name)
      : list.split(',').map((one) => one.trim().split(' ')[0]),
  );
  return [...new Set(names.filter(Boolean))].sort();
}

function pieceOf(module: string): (name: string) => string {
  const origins = originsOf(fileURLToPath(import.meta.resolve(module)));
  return (name) => origins.get(name) ?? ''; // A type, or the bundler will say what is missing.
}

/** For each name that a module hands on, the statement that takes it from where it lies. */
function originsOf(file: string): Map<string, string> {
  const code = readFileSync(file, 'utf8');
  const statement = (item: string, from: string): [string, string] => [
    item.split(' ').at(-1)!,
    `export { ${item} } from ${JSON.stringify(from)};`,
  ];
  const own = [...code.matchAll(/^export (?:class|const|function) (\w+)/gm)];
  const others = [...code.matchAll(/export ?(?:\{([^{}]*)\}|\*) ?from ?["']([^"']+)["']/g)];
  return new Map([
    ...own.map(([, name]) => statement(name, file)),
    ...others.flatMap(([, list, path]) => {
      const from = fileAt(join(dirname(file), path));
      if (!list) return [...originsOf(from)];
      const items = list.split(',').map((item) => item.trim());
      return items.filter(Boolean).map((item) => statement(item, from));
    }),
  ]);
}

function fileAt(path: string): string {
  const file = [path, `${path}.js`].find((one) => existsSync(one) && statSync(one).isFile());
  return file ?? join(path, 'index.js');
}
