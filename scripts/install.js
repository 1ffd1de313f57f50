// Brings what the project needs and this machine lacks: the packages; with --browser, Chromium with Chinese fonts; and with
// --other-browsers, Firefox, WebKit and Chromium 83.
import { execSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { brotliDecompressSync } from 'node:zlib'
import { chromium, chromium83, find } from './chromium.js'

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
    'firefox-esr webkit2gtk-driver xvfb xauth libnss3 fonts-noto-cjk',
    'These tests need Debian’s firefox-esr, webkit2gtk-driver, xvfb, xauth, libnss3 and fonts-noto-cjk. Install them.',
  ],
]) {
  if (isThere || !process.argv.includes(option)) continue
  const apt = `apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends ${packages}`
  if (process.getuid?.() === 0 && succeeds(apt)) continue
  console.error(advice)
  process.exit(1)
}

// Debian has no Chromium this old. This package, which was made for servers, has it in one file.
if (process.argv.includes('--other-browsers') && !existsSync(chromium83)) {
  const folder = dirname(chromium83)
  const packed = `${folder}/chrome-aws-lambda-3.1.1.tgz`
  const known = 'ikOcpFgobiiUvDXtBft+jxVz2CsauRV58owDtVyF1ocl/YN+/eqdIrrmbItm3yeJGnb9RtKxzFAqGcpBTQbTCA=='
  const isKnown = () => createHash('sha512').update(readFileSync(packed)).digest('base64') === known
  mkdirSync(folder, { recursive: true })
  if (!succeeds(`npm pack chrome-aws-lambda@3.1.1 --pack-destination ${folder} --loglevel error`) || !isKnown()) {
    console.error(
      `Chromium 83 can’t be fetched, or differs from the known one. Try again, or copy ${chromium83} from another machine.`,
    )
    process.exit(1)
  }
  const compressed = execSync(`tar -xzOf ${packed} package/bin/chromium.br`, { maxBuffer: 1e8 })
  // Under another name until it is complete.
  writeFileSync(`${chromium83}.new`, brotliDecompressSync(compressed), { mode: 0o755 })
  renameSync(`${chromium83}.new`, chromium83)
  rmSync(packed)
}
