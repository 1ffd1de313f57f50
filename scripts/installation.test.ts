/*
 * Checks which settings of its own an installation may bring: `install` either throws with a
 * reason that staff can act on, or copies them into the settings it was given.
 */
import { expect, it } from 'vitest'
import { install } from './installation.ts'

it.each([
  [{ apiUrl: 'https://shop.test/' }, 'There is no setting "apiUrl"'],
  [{ apiurl: null }, '"apiurl" has to look like "api/"'],
  [{ apiurl: 'https://shop.test/api' }, '"apiurl" has to look like "api/"'],
  [{ apiurl: 'http://shop.test/api/' }, '"apiurl" has to be a secure address'],
  [{ apiurl: 'HTTP://shop.test/api/' }, '"apiurl" has to be a secure address'],
  [{ apiurl: 'http://localhost.shop.test/api/' }, '"apiurl" has to be a secure address'],
  [{ apiurl: '//shop.test/api/' }, '"apiurl" has to begin with https://'],
  [{ apiurl: 'shop.test/api/' }, '"apiurl" has to begin with https://'],
  [{ stores: '1536' }, '"stores" has to look like ["1"]'],
  [{ stores: [1536] }, '"stores" has to look like ["1"]'],
  [{ pages: null }, '"pages" has to look like {"1":"a"}'],
])('refuses %o', (own, reason) => {
  const settings = { apiurl: 'api/', stores: ['1'], pages: { '1': 'a' } }
  // The empty `stores` is valid by itself and stands beside the faulty setting. Were settings
  // copied one at a time as they are checked, it would already have replaced `["1"]` when the
  // error comes.
  expect(() => install({ stores: [], ...own }, settings)).toThrow(reason)
  expect(settings).toMatchObject({ apiurl: 'api/', stores: ['1'] })
})

it.each(['https://shop.test/api/', 'http://localhost:8080/api/', './api.old/', 'v1.2/api/'])('takes %s', (apiurl) => {
  const settings = { apiurl: 'api/' }
  install({ apiurl }, settings)
  expect(settings).toEqual({ apiurl })
})
