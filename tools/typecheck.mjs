// Checks the types of everything: the app with its templates, its unit tests, the back office, the browser tests and
// the tools.
import { runTogether } from './project.mjs';

await runTogether(
  ['ngc', '-p', 'tsconfig.app.json', '--noEmit'],
  ['tsc', '-p', 'tsconfig.spec.json', '--noEmit', '--incremental'],
  ['tsc', '-p', 'tsconfig.tools.json', '--incremental'],
);
