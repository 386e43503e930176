import assert from 'node:assert/strict';
import { spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { test } from 'node:test';
import { root } from './project.mjs';

test('npm start prints an error and starts no server if a port is invalid or in use', async (t) => {
  const startServerOn = async (host) => {
    const server = createServer().listen(0, host);
    t.after(() => server.close());
    await once(server, 'listening');
    return String(server.address().port);
  };
  const usedPort = await startServerOn('0.0.0.0');
  const otherUsedPort = await startServerOn('::1').catch(() => startServerOn('127.0.0.1'));
  for (const [PORT, BACKOFFICE_PORT, ...errors] of [
    [
      usedPort,
      otherUsedPort,
      `Port ${usedPort} is in use.*variable PORT `,
      `Port ${otherUsedPort} is in use.*variable BACKOFFICE_PORT `,
    ],
    ['4999', '4999', 'Port 4999 is in use.*variable BACKOFFICE_PORT '],
    ['http', '70000', 'PORT: "http" is not a valid port', 'BACKOFFICE_PORT: "70000" is not a valid port'],
  ]) {
    const env = { ...process.env, PORT, BACKOFFICE_PORT };
    const { status, stderr } = spawnSync(process.execPath, [join(root, 'tools/start.mjs')], { env, encoding: 'utf8' });
    assert.match(stderr, new RegExp(`^${errors.join('.*\n')}.*\n$`));
    assert.equal(status, 1);
  }
});
