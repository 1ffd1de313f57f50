import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    environment: 'happy-dom',
    setupFiles: ['vitest.setup.ts'],
    include: ['{src,service,scripts}/**/*.test.ts'],
    restoreMocks: true,
    unstubGlobals: true,
  },
})
