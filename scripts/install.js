// Brings what the project needs and this machine lacks: the packages and, with --browser, Chromium with Chinese fonts.
import { execSync } from 'node:child_process'
import { statSync } from 'node:fs'
import { chromium } from './chromium.js'

const changed = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0
const run = (command) => execSync(command, { stdio: 'inherit' })

if (changed('package-lock.json') > changed('node_modules/.package-lock.json')) run('npm ci')

if (process.argv.includes('--browser') && !chromium()) {
  if (process.getuid?.() !== 0) {
    console.error('The browser tests need Chromium. Install it, or name it: CHROMIUM=/path/to/chromium npm test')
    process.exit(1)
  }
  run(
    'apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends chromium fonts-noto-cjk',
  )
}
