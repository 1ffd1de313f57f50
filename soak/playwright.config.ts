import { defineConfig } from '@playwright/test'
import { launchOptions } from '../playwright.config.ts'

// Each worker loads the tests anew, and needs the seed to play the same days.
process.env.SEED ??= String(Date.now() % 1_000_000)

export default defineConfig({
  testMatch: 'soak.ts',
  fullyParallel: true,
  workers: Number(process.env.WORKERS ?? 4),
  timeout: 180_000,
  reporter: 'list',
  use: { launchOptions, viewport: { width: 1280, height: 800 }, actionTimeout: 15_000 },
})
