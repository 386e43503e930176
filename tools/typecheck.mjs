// Checks the types of the app with its templates, the unit tests, the back office, the end-to-end tests and the tools.
import { runInParallel } from './project.mjs';

await runInParallel(
  ['ngc', '-p', 'tsconfig.app.json', '--noEmit'],
  ['tsc', '-p', 'tsconfig.spec.json', '--noEmit', '--incremental'],
  ['tsc', '-p', 'tsconfig.tools.json', '--incremental'],
);
