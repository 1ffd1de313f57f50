import { defineConfig } from '@playwright/test'
import { chromium } from './scripts/chromium.js'

export const launchOptions = {
  executablePath: chromium(),
  args: [
    '--disable-quic',
    '--no-first-run',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
  ],
}

export default defineConfig({
  testDir: 'e2e',
  testMatch: '*.test.ts',
  fullyParallel: true,
  workers: 4,
  // On a slow or busy machine all takes longer, and a fast one never waits for so long.
  timeout: 90_000,
  expect: { timeout: 15_000 },
  // A busy machine may be too slow once. A fault shows twice.
  retries: 1,
  reporter: 'list',
  use: { launchOptions, viewport: { width: 1280, height: 800 } },
})
