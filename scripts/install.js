// Brings what the project needs and this machine lacks: the packages and, with --browser, Chromium with Chinese fonts.
import { execSync } from 'node:child_process'
import { statSync } from 'node:fs'
import { chromium } from './chromium.js'

const changed = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0
const installed = 'node_modules/.package-lock.json'

function succeeds(command) {
  try {
    execSync(command, { stdio: 'inherit' })
    return true
  } catch {
    return false
  }
}

// Not `npm ci`: that takes the old packages away first, and without a network no new ones come.
if (changed('package-lock.json') > changed(installed) && !succeeds('npm install --no-save --no-audit --no-fund')) {
  if (!changed(installed)) process.exit(1)
  console.error('The packages could not be renewed. Those from before are used.')
}

const apt =
  'apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends chromium fonts-noto-cjk'
if (process.argv.includes('--browser') && !chromium() && !(process.getuid?.() === 0 && succeeds(apt))) {
  console.error('The browser tests need Chromium. Install it, or set CHROMIUM to its path.')
  process.exit(1)
}
