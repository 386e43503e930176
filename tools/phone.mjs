// Makes the app ready for a phone, and brings it up to date there: npm run phone -- android, npm run phone -- ios
import { install, run } from './project.mjs';

const [platform] = process.argv.slice(2);
if (!['android', 'ios'].includes(platform)) {
  console.error('Say for which phones: npm run phone -- android, or npm run phone -- ios');
  process.exit(1);
}
install();
run('ng', 'build');
run('node', 'tools/phone/project.mjs', platform);
