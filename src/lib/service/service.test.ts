/*
 * Checks how requests are written and how `service.post` turns whatever comes back into one of the
 * endings `ok`, `refused`, `lost` or `over`. Most cases replace `fetch`, send a command and
 * compare the reply, along with what staff were told. The line that matters most runs between
 * refused and lost, since after a lost answer the work may have been done. `service` is a single
 * shared object, so a case that replaces one of its methods affects later ones until the method is
 * restored.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { store } from '../store/store.ts'
import { encode, request, service } from './service.ts'

/**
 * Hands out the bodies in the order of the calls. A promise holds its answer back until it is
 * resolved, and once the bodies are used up, answers are empty.
 */
const answers = (...bodies: (string | Promise<string>)[]) => {
  const fetch = vi.fn(async () => new Response(await bodies.shift()))
  vi.stubGlobal('fetch', fetch)
  return fetch
}

beforeEach(() => {
  store.set('getToken', 'T')
  store.set('myToken', 'M')
})

it('sends each command its tokens, in its own order', () => {
  // Compared as entries, because `toEqual` ignores the order of an object's keys.
  expect(Object.entries(request('check_stock', { show_cart_data: 1 }))).toEqual([
    ['txtToken', 'T'],
    ['todo', 'check_stock'],
    ['show_cart_data', 1],
  ])
  expect(Object.keys(request('poslogout', { devicetoken: '' }))).toEqual(['myToken', 'todo', 'devicetoken'])
  expect(Object.keys(request('anything', { a: 1 }))).toEqual(['todo', 'txtToken', 'a'])
})

it('flattens nested fields', () => {
  const fields = { cart: { 'A-1:2': { item_qty: 2 } }, ids: [7, 8], list: [{ a: null }], none: {}, missing: undefined }
  // Lists of plain values repeat `[]`, while lists of records need their index to keep the fields
  // of each together. The empty record leaves nothing behind.
  expect([...encode(fields)]).toEqual([
    ['cart[A-1:2][item_qty]', '2'],
    ['ids[]', '7'],
    ['ids[]', '8'],
    ['list[0][a]', ''],
    ['missing', ''],
  ])
})

describe('a reply', () => {
  it('that cannot be read is told in plain words, without the request', async () => {
    answers('<html>')
    // `toEqual` passes over the `reason` that is there but undefined. Staff were told in the box
    // already.
    expect(await service.post('poslogin', { txtUPass: 'secret' })).toEqual({ status: 0, lost: true })
    expect(window.alert).toHaveBeenCalledOnce()
    // The HTTP status, which the text for staff quotes.
    expect(vi.mocked(window.alert).mock.calls[0]![0]).toContain('200')
    expect(vi.mocked(window.alert).mock.calls[0]![0]).not.toContain('secret')
  })

  it.each(['[]', '{}', '{"message":"Endpoint request timed out"}', '{"status":null}'])(
    'that does not say how the request ended counts as lost, for the service may have done the work: %s',
    async (body) => {
      answers(body)
      // A status of null becomes 0 as a number, the same as none at all.
      expect(await service.post('checkout_pos_v4', {}, { quiet: true })).toMatchObject({ status: 0, lost: true })
    },
  )

  it.each([
    ['done', '{"status":"300"}', { ok: true, refused: false }],
    [
      'refused, whatever else the answer says',
      '{"status":400,"ok":true,"msg":"No"}',
      { ok: false, refused: true, reason: 'No' },
    ],
    ['refused without a word', '{"status":400}', { refused: true, reason: expect.stringContaining('拒絕') }],
  ])('says that the work was %s', async (_, body, ending) => {
    answers(body)
    // The status is compared as a number, so the text "300" will do. `post` writes its own `ok`
    // and `refused` over whatever the answer brought along.
    expect(await service.post('checkout_pos_v4')).toMatchObject(ending)
  })

  it.each(['{"status":400}', '{}', 'null', ''])(
    'says that the service is there, whatever else it says: %s',
    async (body) => {
      answers(body)
      // For this command the answer is copied into a new object first, which turns null into an
      // empty record. With no status in it, the status becomes -1 instead of 0, so it isn't taken
      // for lost.
      expect((await service.post('checktoken')).ok).toBe(true)
    },
  )

  it('that fails like others of the same tap is told once, and the next time again', async () => {
    answers('', '', '')
    // Both are sent before either fails. If they are numbers 5 and 6, the first failure notes 6 as
    // the last one sent, so the second is silent. The next request is number 7 and is told again.
    await Promise.all([service.post('upload_tmp'), service.post('update_cart')])
    expect(window.alert).toHaveBeenCalledTimes(1)
    await service.post('update_cart')
    expect(window.alert).toHaveBeenCalledTimes(2)
  })

  it('of status 100, as a text too, reports the replaced login and gives nothing to act on', async () => {
    answers('{"status":"100"}')
    vi.spyOn(service, 'replaced').mockImplementation(() => {})
    // The login is over, so the reply carries status 0 and not the 100 of the answer.
    expect((await service.post('update_cart')).status).toBe(0)
    expect(service.replaced).toHaveBeenCalledOnce()
  })

  it('has its ids and what people have typed as texts, however the service writes them', async () => {
    // Written by hand, since `JSON.stringify` would turn 1.0e+3 into 1000 and the spelling would
    // be lost. `of` holds JSON within a text, and the id inside it has to stay as it is.
    const typed = '"info_name":1.0e+3,"comment":-2.5,"ship_type": 0,"of":"[{\\"stock_id\\":7}]"'
    answers(`{"status":200,"list":[{"item_id":101,"paid":5,${typed}}]}`)
    const { list } = await service.post<{ list: unknown }>('search_product2')
    const texts = { item_id: '101', info_name: '1.0e+3', comment: '-2.5', ship_type: '0' }
    expect(list).toEqual([{ ...texts, paid: 5, of: '[{"stock_id":7}]' }])
  })

  it('has numbers to count with, though the service separates thousands, and leaves names and codes alone', async () => {
    // This field is JSON within a text, and the separators inside it have to go as well.
    // `sub_name` looks like a number but is a name, so it keeps its comma.
    const rule = JSON.stringify({ step_pt: '1,000' })
    const told = { item_o_price: '1,234.50', item_qty: 3, now_pt: '12,000', pt_use_json: rule, sub_name: '1,000' }
    answers(JSON.stringify({ status: 200, list: [told], credit: '-1,000' }))
    const { list, credit } = await service.post<{ list: unknown[]; credit: unknown }>('search_product2')
    expect([list![0], credit]).toEqual([
      { ...told, item_o_price: '1234.50', now_pt: '12000', pt_use_json: '{"step_pt":"1000"}' },
      '-1000',
    ])
  })

  it.each([
    ['check_stock', 15_000],
    ['checkout_pos_v4', 60_000],
  ])('that never comes counts as lost in the end: %s', async (todo, limit) => {
    vi.useFakeTimers()
    vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => {
      // Never answers by itself. It fails only when `post` aborts the request, as a real `fetch`
      // would.
      return new Promise((_, fail) => signal!.addEventListener('abort', () => fail(signal!.reason)))
    })
    const answered = vi.fn()
    service.post(todo, {}, { busy: true, quiet: true }).then(answered)
    // One millisecond before the limit, the request is still open and the indicator, which comes
    // after 200 ms, is on display.
    await vi.advanceTimersByTimeAsync(limit - 1)
    expect([answered.mock.calls, !!document.querySelector('.indicator-lite')]).toEqual([[], true])
    await vi.advanceTimersByTimeAsync(1)
    // `quiet` leaves it to the caller to tell staff, so the reply brings a reason along.
    expect(answered).toHaveBeenCalledWith({ status: 0, lost: true, reason: expect.any(String) })
    expect(document.querySelector('.indicator-lite')).toBeNull()
    vi.useRealTimers()
  })

  it.each([
    ['getshoporder', 12_000],
    ['getshoporderlist', 50_000],
  ])('that is still arriving has all its time anew with each piece: %s', async (todo, pause) => {
    vi.useFakeTimers()
    const pieces = ['{"status":200', ',"n":', '1}']
    const body = new ReadableStream({
      async pull(answer) {
        await new Promise((done) => setTimeout(done, pause))
        const piece = pieces.shift()
        if (piece) answer.enqueue(new TextEncoder().encode(piece))
        else answer.close()
      },
    })
    vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) => {
      // A response made by hand knows nothing of the signal, so an abort has to end its body here.
      signal!.onabort = () => body.cancel()
      return new Response(body)
    })
    const answer = service.post(todo)
    // Three pieces and the end take four pauses, 48 or 200 seconds in all. Only a single pause has
    // to stay within the limit, because each piece starts the wait anew.
    await vi.advanceTimersByTimeAsync(4 * pause)
    expect(await answer).toMatchObject({ ok: true, n: 1 })
    vi.useRealTimers()
  })

  it('that breaks off on its way counts as lost, though what came of it can be read', async () => {
    const reached = vi.spyOn(service, 'reached')
    // The one piece is a whole answer that could be read. The error comes with the next pull, and
    // the reply must be lost all the same.
    const pieces = [new TextEncoder().encode('{"status":200}')]
    const pull = (answer: ReadableStreamDefaultController) => {
      const piece = pieces.pop()
      if (piece) answer.enqueue(piece)
      else answer.error(new TypeError('network error'))
    }
    vi.stubGlobal('fetch', async () => new Response(new ReadableStream({ pull })))
    expect(await service.post('getshoporderlist', {}, { quiet: true })).toMatchObject({ status: 0, lost: true })
    expect(reached).toHaveBeenCalledWith(false)
    reached.mockRestore()
  })

  it.each([
    [
      'may not run',
      class {
        /**
         * Fails as soon as the worker is made.
         */
        constructor() {
          throw new DOMException('No', 'SecurityError')
        }
      },
    ],
    [
      'has no script',
      class {
        onerror = () => {}
        /**
         * This worker can be made, but reports an error once it is given work.
         */
        postMessage = () => this.onerror()
      },
    ],
  ])('that is long is read on the page where a worker %s', async (_, Broken) => {
    // `post` looks for a global `Worker` before it calls the factory, so both have to be there.
    vi.stubGlobal('Worker', Broken)
    answers('{"status":200,"n":1}')
    expect(await service.post('search_product2', {}, { worker: () => new Broken() as never })).toMatchObject({
      ok: true,
      n: 1,
    })
  })

  it('with a server error does not count as done, whatever it says', async () => {
    vi.stubGlobal('fetch', async () => new Response('{"status":300}', { status: 500 }))
    // For this command, 300 means done. The HTTP status 500 outweighs it.
    expect((await service.post('checkout_pos_v4', {}, { quiet: true })).ok).toBeFalsy()
  })

  it('that cannot be read does not mean that the network is lost', async () => {
    const reached = vi.spyOn(service, 'reached')
    vi.spyOn(service, 'read').mockImplementation(() => {
      throw new TypeError('null is no list')
    })
    answers('{"status":200}')
    expect(await service.post('search_product2', {}, { quiet: true })).toMatchObject({ status: 0, lost: true })
    // The answer did arrive, with HTTP status 200. Only reading it failed, so the page must not
    // act as if it were offline.
    expect(reached).toHaveBeenCalledWith(true)
    vi.restoreAllMocks()
  })

  it('that the device gives in place of the service may be lost, too, and is dropped once it is overtaken', async () => {
    const onDevice = vi.spyOn(service, 'onDevice').mockImplementation(async () => ({ status: 0, lost: true }))
    expect(await service.post('update_cart')).toMatchObject({ ok: false, lost: true })
    // Gives back the command's own fields, so that `n` shows which request a reply belongs to.
    onDevice.mockImplementation(async (_, own) => own)
    // Both start before either is answered. By the time the first goes on, the second has become
    // the newest.
    const both = [1, 2].map((n) => service.post('update_cart', { n }, { latest: true }))
    expect(await Promise.all(both)).toEqual([{ status: 0, over: true }, expect.objectContaining({ ok: true, n: 2 })])
    // After `over`, staff are told nothing, not even the text for a refusal.
    onDevice.mockResolvedValue({ over: true })
    expect(await service.post('update_cart', {}, { otherwise: 'Try again' })).toEqual({ status: 0, over: true })
    onDevice.mockRestore()
  })

  it('that a newer request overtook is dropped', async () => {
    let late = (_: string) => {}
    answers(new Promise<string>((done) => (late = done)), '{"status":200,"n":2}')
    const first = service.post('update_cart', {}, { latest: true })
    // The second request overtakes the first, whose body is still held back.
    expect(await service.post('update_cart', {}, { latest: true })).toMatchObject({ status: 200, n: 2 })
    late('{"status":200,"n":1}')
    // Nothing of the late answer is passed on, so `n` is missing.
    expect(await first).toEqual({ status: 0, over: true })
  })

  it('counts though another feature has asked the same for itself', async () => {
    let late = (_: string) => {}
    answers(new Promise<string>((done) => (late = done)), '{"status":200,"n":2}')
    const shown = service.post('getshoporder', {}, { latest: true })
    // Without `latest` it doesn't register as the newest, so the request that is still waiting
    // keeps its place.
    await service.post('getshoporder')
    late('{"status":200,"n":1}')
    expect(await shown).toMatchObject({ ok: true, n: 1 })
  })
})
