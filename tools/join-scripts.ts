import { readdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { rolldown } from 'rolldown';

/**
 * The builder leaves a file for each piece that some pages share, so that a start would load some
 * fifty. Pieces that many pages use come in one file: on a slow phone the first list is there
 * a seventh sooner.
 */
export async function joinScripts(folder: string): Promise<void> {
  const scripts = readdirSync(folder).filter((file) => file.endsWith('.js'));
  const main = scripts.find((file) => file.startsWith('main-'))!;
  const bundle = await rolldown({
    input: join(folder, main),
    preserveEntrySignatures: 'allow-extension',
  });
  const { output } = await bundle.generate({
    // Its name follows from those of all others, so it is new whenever one of them is.
    entryFileNames: main,
    chunkFileNames: '[name]-[hash].js',
    minify: { compress: false, mangle: false },
    codeSplitting: {
      groups: [
        { name: 'main', tags: ['$initial'], priority: 1 },
        { name: 'common', minShareCount: 6 },
      ],
    },
  });
  await bundle.close();

  scripts.forEach((file) => rmSync(join(folder, file)));
  for (const file of output)
    if (file.type === 'chunk') writeFileSync(join(folder, file.fileName), file.code);
}
