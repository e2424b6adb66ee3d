import { type BuilderContext, createBuilder } from '@angular-devkit/architect';
import { type ApplicationBuilderOptions, buildApplication } from '@angular/build';
import { splitModules } from './split-modules.ts';

/** Builds the app like `ng build`, with the options of the target "build" and one more plug-in. */
async function* bundle(_: object, context: BuilderContext) {
  const target = { project: 'app', target: 'build', configuration: 'production' };
  const options = await context.validateOptions<ApplicationBuilderOptions & object>(
    await context.getTargetOptions(target),
    '@angular/build:application',
  );
  yield* buildApplication(options, context, { codePlugins: [splitModules] });
}

export default createBuilder(bundle);
