import { defineConfig } from '@playwright/test'

export default defineConfig({
  testMatch: 'roads.ts',
  workers: 2,
  timeout: 90_000,
  // The drivers of these browsers hang now and then.
  retries: 1,
  expect: { timeout: 10_000 },
  reporter: 'list',
  projects: [
    { name: 'firefox' },
    { name: 'webkit' },
    // Playwright can't drag there, and the devices that keep this engine have no mouse.
    { name: 'chromium-83', grepInvert: /mouse/ },
  ],
})
