// Brings what the project needs and this machine lacks: the packages; with --browser, Chromium with Chinese fonts; and with
// --other-browsers, Firefox and WebKit.
import { execSync } from 'node:child_process'
import { statSync } from 'node:fs'
import { chromium, find } from './chromium.js'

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

for (const [option, isThere, packages, advice] of [
  [
    '--browser',
    chromium(),
    'chromium fonts-noto-cjk',
    'The browser tests need Chromium. Install it, or set CHROMIUM to its path.',
  ],
  [
    '--other-browsers',
    ['firefox-esr', 'WebKitWebDriver', 'xvfb-run', 'xauth'].every((program) => find(program)),
    'firefox-esr webkit2gtk-driver xvfb xauth fonts-noto-cjk',
    'These tests need Debian’s firefox-esr, webkit2gtk-driver, xvfb, xauth and fonts-noto-cjk. Install them.',
  ],
]) {
  if (isThere || !process.argv.includes(option)) continue
  const apt = `apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends ${packages}`
  if (process.getuid?.() === 0 && succeeds(apt)) continue
  console.error(advice)
  process.exit(1)
}
