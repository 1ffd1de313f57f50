/*
 * Sets up the speed benchmark: 5,000 products, and one worker so that tests don't compete.
 */
import { defineConfig } from '@playwright/test'
import { launchOptions } from '../playwright.config.ts'

process.env.SHOP_PRODUCTS = '5000'

export default defineConfig({
  testMatch: 'speed.ts',
  workers: 1,
  timeout: 600_000,
  reporter: [['line']],
  use: { launchOptions, viewport: { width: 1280, height: 800 } },
})
