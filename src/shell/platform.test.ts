import { expect, it, vi } from 'vitest'
import { settings } from '../installation.ts'
import { leave_main_site } from './platform.ts'

it.each([
  ['shop.test', 'https://pos.shop.test/login.html', 1],
  // Without a login address, the pages run on the main site itself.
  ['shop.test', '', 0],
  ['other.test', 'https://pos.shop.test/login.html', 0],
])('on shop.test, with the main site %s and the login "%s", leaves %i times', (mainDomain, productionLogin, times) => {
  const replace = vi.fn()
  vi.stubGlobal('location', { hostname: 'shop.test', replace })
  vi.spyOn(settings, 'mainDomain', 'get').mockReturnValue(mainDomain)
  vi.spyOn(settings, 'productionLogin', 'get').mockReturnValue(productionLogin)
  leave_main_site()
  expect(replace).toHaveBeenCalledTimes(times)
})
