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
    restoreMocks: true,
    unstubGlobals: true,
  },
})
