import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    // each file has a document of its own, whichever files its worker has run before
    pool: 'vmThreads',
    // generous, for a machine that does other things at the same time
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000 } },
  },
});
