import { type BuilderContext, createBuilder } from '@angular-devkit/architect';
import { type ApplicationBuilderOptions, buildApplication } from '@angular/build';
import { singlePieces } from './single-pieces.ts';

/** Builds as `ng build` does, by the options of the target "build". */
async function* bundle(_: object, context: BuilderContext) {
  const target = { project: 'app', target: 'build', configuration: 'production' };
  const options = await context.validateOptions<ApplicationBuilderOptions & object>(
    await context.getTargetOptions(target),
    '@angular/build:application',
  );
  yield* buildApplication(options, context, { codePlugins: [singlePieces] });
}

export default createBuilder(bundle);
