import { defineConfig } from '@playwright/test'
import { launchOptions } from '../playwright.config.ts'

export default defineConfig({
  testMatch: 'soak.ts',
  fullyParallel: true,
  workers: Number(process.env.WORKERS ?? 4),
  timeout: 180_000,
  reporter: 'list',
  use: { launchOptions, viewport: { width: 1280, height: 800 }, actionTimeout: 15_000 },
})
