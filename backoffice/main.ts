import '@angular/compiler';
import { parseArgs } from 'node:util';

const { values } = parseArgs({ options: { port: { type: 'string', default: '4300' }, app: { type: 'string' } } });

// the app's client tables need the compiler that is imported above
const { serve } = await import('./server');
const address = await serve({ port: Number(values.port), app: values.app, say: console.log });
console.log(`Velmo back office: ${address}   accounts, codes and requests: ${address}/control`);

// a test that started this process takes the address, and takes the process along when it ends
process.send?.(address);
process.on('disconnect', () => process.exit());
