import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    // Gives each test file its own document.
    pool: 'vmThreads',
    // The timeouts are long, because other programs may slow down the machine.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000 } },
  },
});
