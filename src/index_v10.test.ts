/*
 * Starts the whole sales screen on each platform with hardly any markup, then checks separately
 * that a refusal by the service reaches the staff. The first test goes through `start`; the second
 * calls single operations on a signed-in shop.
 */
import 'fake-indexeddb/auto'
import { afterEach, expect, it, vi } from 'vitest'
import { index_v10 } from './index_v10.ts'
import { settings } from './installation.ts'
import { html, put } from './lib/page/html.ts'
import { store } from './lib/store/store.ts'
import { pt_auto_save_add } from './members/points-plan.ts'
import { signInToShop } from './page-fixture.ts'
import { op, pos, start } from './pos.ts'
import { show_wholesale_price } from './products/tiers.ts'
import { get_coupon_info, save_coupon_info } from './promotions/coupon-type.ts'
import { get_discount_product } from './promotions/gift-picker.ts'

// The start test fakes the timers; left in place, they would hold up whatever waits for a timer in
// the next test.
afterEach(() => void vi.useRealTimers())

it.each(['browser', 'iOS', 'Android'] as const)(
  'starts an older sales screen on %s, with an operation replaced, a step of its own and markup left out',
  async (platform) => {
    vi.useFakeTimers()
    vi.spyOn(settings, 'print_manager', 'get').mockReturnValue('')
    const failed = vi.spyOn(console, 'error').mockImplementation(() => {})
    // Requests stay open for good, so the start has to get through without a single answer.
    vi.stubGlobal('fetch', () => new Promise(() => {}))
    store.set('getToken', 'token')
    store.set('myToken', 'token')
    put(document.body, html`<input id="nowpage" value="index">`)
    // Stands last in `ready`, behind all the steps of the current screen.
    const own = vi.fn()
    start({
      ...index_v10,
      operations: { ...index_v10.operations, getplatform: () => platform },
      ready: [...index_v10.ready, op.setshopselect, own],
    })
    document.dispatchEvent(new Event('deviceready'))
    await vi.advanceTimersByTimeAsync(1000)
    expect(own).toHaveBeenCalledOnce()
    expect(failed.mock.calls).toEqual([])
    expect(store.get('setdev')).toBe(platform)
  },
)

it.each([get_coupon_info, save_coupon_info, get_discount_product, show_wholesale_price, pt_auto_save_add])(
  'says why the service has refused %o',
  async (ask) => {
    const { fates } = signInToShop()
    // Nothing calls `start` here, so the operations are put on `pos` by hand.
    Object.assign(pos, index_v10.operations)
    fates.push(() => ({ status: 400, message: 'Not for this shop' }))
    await ask('7')
    expect(window.alert).toHaveBeenCalledWith(expect.stringContaining('Not for this shop'))
  },
)
