// @vitest-environment node
import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

vi.setConfig({ testTimeout: 60_000 })

let folder = ''
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'install-'))
})
afterEach(() => rmSync(folder, { recursive: true }))

function install(PATH: string | undefined, ...options: string[]) {
  const offline = {
    npm_config_registry: 'http://127.0.0.1:9/',
    npm_config_fetch_retries: '0',
    npm_config_cache: folder,
  }
  const env = { ...process.env, ...offline, PATH, CHROMIUM: '' }
  return spawnSync(process.execPath, [resolve('scripts/install.js'), ...options], {
    cwd: folder,
    env,
    encoding: 'utf8',
  })
}

it('keeps the packages that are there when new ones cannot be fetched', () => {
  const write = (file: string, content: object) => writeFileSync(join(folder, file), JSON.stringify(content))
  const lock = (version: string) => ({
    name: 'shop',
    lockfileVersion: 3,
    packages: { 'node_modules/tea': { version } },
  })
  mkdirSync(join(folder, 'node_modules/tea'), { recursive: true })
  write('node_modules/tea/package.json', { name: 'tea', version: '1.0.0' })
  write('node_modules/.package-lock.json', lock('1.0.0'))
  // One second after the epoch makes this older than `package-lock.json`, so the script tries to
  // renew the packages. It can't be 0, which the script takes for a missing file: it would then
  // exit with 1 instead of keeping what is there.
  utimesSync(join(folder, 'node_modules/.package-lock.json'), 1, 1)
  write('package.json', { name: 'shop', dependencies: { tea: '2.0.0' } })
  write('package-lock.json', lock('2.0.0'))
  expect(install(process.env.PATH)).toMatchObject({ status: 0, stderr: expect.stringContaining('from before') })
  expect(existsSync(join(folder, 'node_modules/tea/package.json'))).toBe(true)
})

it.each([
  ['--browser', 'CHROMIUM'],
  ['--other-browsers', 'webkit2gtk-driver'],
])('says what to do where it can install no browser: %s', (option, advice) => {
  // With an empty `PATH` neither the browsers nor `apt-get` can be found, so the outcome is the
  // same for root and for other users.
  expect(install('', option)).toMatchObject({ status: 1, stderr: expect.stringContaining(advice) })
})

it('refuses a Chromium 83 that differs from the known one', () => {
  // In `npm pack <package> --pack-destination <folder>` the fourth argument is the folder, so this
  // puts a file with other contents where the script expects the package. The other four programs
  // only have to be found, so that the script gets past its check for them.
  const npm = '#!/bin/sh\necho another > "$4/chrome-aws-lambda-3.1.1.tgz"'
  for (const program of ['npm', 'firefox-esr', 'WebKitWebDriver', 'xvfb-run', 'xauth'])
    writeFileSync(join(folder, program), npm, { mode: 0o755 })
  expect(install(folder, '--other-browsers')).toMatchObject({ status: 1, stderr: expect.stringContaining('differs') })
})
