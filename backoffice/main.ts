import '@angular/compiler';
import { parseArgs } from 'node:util';

const { values } = parseArgs({ options: { port: { type: 'string', default: '4300' }, app: { type: 'string' } } });

// This import must come after that of the compiler, because the API clients of the app need it.
const { serve } = await import('./server');
const address = await serve({ port: Number(values.port), app: values.app, log: console.log });
console.log(`Velmo back office: ${address}   accounts, codes and requests: ${address}/control`);

// A test that has started this process receives the URL and ends the process.
process.send?.(address);
process.on('disconnect', () => process.exit());
