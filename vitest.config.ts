import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    environment: 'happy-dom',
    // Node's own `localStorage`, which it has from 25 on, would hide the page's.
    execArgv: process.allowedNodeEnvironmentFlags.has('--experimental-webstorage')
      ? ['--no-experimental-webstorage']
      : [],
    setupFiles: ['vitest.setup.ts'],
    include: ['{src,service,scripts}/**/*.test.ts'],
    // On a busy machine, loading the modules alone may take a file's first test some seconds.
    testTimeout: 30_000,
    restoreMocks: true,
    unstubGlobals: true,
  },
})
