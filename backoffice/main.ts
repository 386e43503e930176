import '@angular/compiler';
import { parseArgs } from 'node:util';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '4300' },
    app: { type: 'string' },
    delay: { type: 'string', default: '0' },
  },
});

// Must run after the import of the Angular compiler, because the server imports the API clients of the app.
const { serve } = await import('./server');
const address = await serve({
  port: Number(values.port),
  app: values.app,
  delay: Number(values.delay),
  log: console.log,
});
console.log(`Velmo back office: ${address}   accounts, codes and requests: ${address}/control`);

// Sends the server URL to the test process that has started this server.
process.send?.(address);
process.on('disconnect', () => process.exit());
