/*
 * Checks which source wins when the stored platform and the app disagree.
 */
import { afterEach, expect, it } from 'vitest'
import { store } from '../lib/store/store.ts'
import { storedPlatform } from './stored-platform.ts'

// Without this, the bridge of one row would make the next one look like an app.
afterEach(() => void delete window.nativeBridge)

it.each([
  ['nothing stored yet', undefined, null, 'browser'],
  ['an app that doesn’t name itself', undefined, 'iOS', 'iOS'],
  ['a stored null', undefined, 'null', 'browser'],
  ['an app where a browser’s is stored', 'android', 'browser', 'Android'],
])('reads the stored platform, unless the app names its own: %s', (_, app, stored, platform) => {
  if (app) window.nativeBridge = { getPlatform: () => app, plugins: {} }
  store.set('devicePlatform', stored)
  expect(storedPlatform()).toBe(platform)
})
