// Starts the app and the local back office for development.
import { install, start } from './project.mjs';

install();
const port = process.env.PORT ?? '4200';
const office = process.env.BACKOFFICE_PORT ?? '4300';
const children = [
  start('tsx', ['watch', 'backoffice/main.ts', '--port', office, '--address', `http://localhost:${port}`]),
  start('ng', ['serve', '--port', port], { BACKOFFICE_PORT: office }),
];
const stop = (code) => {
  children.forEach((child) => child.kill());
  process.exit(code ?? 0);
};
children.forEach((child) => child.on('exit', stop));
process.on('SIGINT', () => stop());
process.on('SIGTERM', () => stop());
