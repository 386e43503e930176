import assert from 'node:assert/strict';
import { spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { test } from 'node:test';
import { root } from './project.mjs';

test('the start names a port that it cannot have, and starts nothing', async (t) => {
  const listen = async (host) => {
    const server = createServer().listen(0, host);
    t.after(() => server.close());
    await once(server, 'listening');
    return String(server.address().port);
  };
  const [one, other] = [await listen('0.0.0.0'), await listen('::1').catch(() => listen('127.0.0.1'))];
  for (const [PORT, BACKOFFICE_PORT, ...problems] of [
    [one, other, `Port ${one} is taken.*variable PORT `, `Port ${other} is taken.*variable BACKOFFICE_PORT `],
    ['4999', '4999', 'Port 4999 is taken.*variable BACKOFFICE_PORT '],
    ['http', '70000', 'PORT: "http" is no port', 'BACKOFFICE_PORT: "70000" is no port'],
  ]) {
    const env = { ...process.env, PORT, BACKOFFICE_PORT };
    const { status, stderr } = spawnSync(process.execPath, [join(root, 'tools/start.mjs')], { env, encoding: 'utf8' });
    assert.match(stderr, new RegExp(`^${problems.join('.*\n')}.*\n$`));
    assert.equal(status, 1);
  }
});
