import { existsSync, readFileSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { ApplicationBuilderExtensions } from '@angular/build';
import * as icons from 'ionicons/icons';

type Plugin = NonNullable<ApplicationBuilderExtensions['codePlugins']>[number];

/** The modules to split. For each, a function that returns the code to export one name without the others. */
const MODULES: Record<string, (name: string) => string> = {
  'ionicons/icons': (name) =>
    `export const ${name} = ${JSON.stringify(icons[name as keyof typeof icons])};`,
  '@ionic/angular/common': exportFrom('@ionic/angular/common'),
  '@ionic/core/components': exportFrom('@ionic/core/components'),
  // The UI kit contains the same element, so the app needs no second copy.
  'ionicons/components/ion-icon.js': (name) =>
    `export { ${name} } from '@ionic/core/components/ion-icon.js';`,
  // The UI kit's tabs import their elements from this module.
  '../directives/proxies': exportFrom(
    '../../node_modules/@ionic/angular/dist/standalone/directives/proxies.js',
  ),
};

/**
 * A bundler doesn't split modules: a page that imports one icon would load the icons of all pages. So each
 * file that imports from `MODULES` gets a module of its own, with only the names that it imports.
 */
export const splitModules: Plugin = {
  name: 'split modules',
  setup({ onResolve, onLoad }) {
    for (const [module, exportCode] of Object.entries(MODULES)) {
      const namespace = `parts of ${module}`;
      onResolve({ filter: new RegExp(`^${module}$`) }, ({ importer }) => ({
        path: importedNames(readFileSync(importer, 'utf8'), module).join(),
        namespace,
        sideEffects: false,
      }));
      onLoad({ filter: /./, namespace }, ({ path }) => ({
        contents: path.split(',').map(exportCode).join('\n'),
        resolveDir: import.meta.dirname,
      }));
    }
  },
};

/**
 * Returns the names that a file imports from a module. Finds `import { A, B as C } from 'module'`,
 * `export { A } from 'module'` and `import * as all from 'module'`.
 */
function importedNames(code: string, module: string): string[] {
  const statements = code.matchAll(
    new RegExp(`(?:\\{([^{}]*)\\}|\\* as (\\w+)) from ["']${module}["']`, 'g'),
  );
  const names = [...statements].flatMap(([, list, all]) =>
    all
      ? [...code.matchAll(new RegExp(`\\b${all}\\.(\\w+)`, 'g'))].map(([, name]) => name)
      : list.split(',').map((item) => item.trim().split(' ')[0]),
  );
  return [...new Set(names.filter(Boolean))].sort();
}

function exportFrom(module: string): (name: string) => string {
  const exports = exportsOf(fileURLToPath(import.meta.resolve(module)));
  // Types have no export here. If a value is missing, the bundler reports it.
  return (name) => exports.get(name) ?? '';
}

/** For each name that a module exports: a statement that exports it from the file that defines it. */
function exportsOf(file: string): Map<string, string> {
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
      const from = resolveFile(join(dirname(file), path));
      if (!list) return [...exportsOf(from)];
      const items = list.split(',').map((item) => item.trim());
      return items.filter(Boolean).map((item) => statement(item, from));
    }),
  ]);
}

function resolveFile(path: string): string {
  const file = [path, `${path}.js`].find((path) => existsSync(path) && statSync(path).isFile());
  return file ?? join(path, 'index.js');
}
