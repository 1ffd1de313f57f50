import { afterEach, expect, it } from 'vitest'
import { store } from '../lib/store/store.ts'
import { storedPlatform } from './stored-platform.ts'

afterEach(() => void delete window.nativeBridge)

it.each([
  ['nothing stored yet', undefined, null, 'browser'],
  ['an app that doesn’t name itself', undefined, 'iOS', 'iOS'],
  ['a stored null', undefined, 'null', 'browser'],
  ['a store that was a browser’s', 'android', 'browser', 'Android'],
])('takes the platform from the store: %s', (_, app, stored, platform) => {
  if (app) window.nativeBridge = { getPlatform: () => app, plugins: {} }
  store.set('devicePlatform', stored)
  expect(storedPlatform()).toBe(platform)
})
