// Builds the app and creates or updates its Android or iOS project: npm run phone -- android, npm run phone -- ios
import { installPackages, run } from './project.mjs';

const [platform] = process.argv.slice(2);
if (!['android', 'ios'].includes(platform)) {
  console.error('Add the platform: npm run phone -- android, or npm run phone -- ios');
  process.exit(1);
}
installPackages();
run('ng', 'build');
run('node', 'tools/phone/project.mjs', platform);
