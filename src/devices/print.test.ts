/*
 * Tests printing through its entry points, with one fake printer serving the roads usb, sunmi and
 * star. `answers` decides the outcome of a job, null for success or a text with the reason for
 * failure, and the texts that succeed gather in `paper`. The notice `unprinted` tells what is
 * still missing. Printing goes on after most calls here return, so the tests wait, usually with
 * `settled`, before they look.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { atRest } from '../lib/one-at-a-time.ts'
import { append, html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import {
  forget_unprinted,
  print_again,
  print_last,
  print_order_receipts,
  print_out,
  print_voucher_receipts,
  printSale,
  restore_unprinted,
} from './print.ts'
import type { Job, Outcome } from './printer.ts'
import { printers } from './printers.ts'

/**
 * Two receipts under the keys '1' and '2': `order('a')` gives the texts a1 and a2.
 */
const order = (name: string) => ({ status: 300, print_xprinter: { '1': `${name}1`, '2': `${name}2` } })

/** What came out, and how each printer answers. */
const paper: string[] = []
const answers = vi.fn(async (_job: Job): Promise<Outcome> => null)
const printer = {
  health: () => null,
  // Takes the jobs one after another and returns their outcomes in the same order. If `answers`
  // rejects, the whole call rejects and the remaining jobs are not tried.
  async print(jobs: readonly Job[]) {
    const outcomes: Outcome[] = []
    for (const job of jobs) {
      const outcome = await answers(job)
      outcomes.push(outcome)
      // A control sequence is cut out so that tests can compare plain names. A job that only opens
      // the drawer has an empty text, and leaves '' here when it succeeds.
      if (!outcome) paper.push(job.text.replace('\x1d!\x01', ''))
    }
    return outcomes
  },
}
/**
 * A timer fires after the promise callbacks already queued, so printers that answer at once are
 * done by then.
 */
const settled = () => new Promise((done) => setTimeout(done))
/**
 * False while the notice is hidden, otherwise its reason, so one comparison checks both.
 */
const told = () => !el('unprinted').hidden && el('unprinted_reason').textContent

beforeEach(() => {
  put(document.body, html`<div id="unprinted" hidden><b id="unprinted_reason"></b><i id="unprinted_count"></i></div>`)
  forget_unprinted()
  paper.length = 0
  answers.mockReset().mockResolvedValue(null)
  Object.assign(printers, { usb: printer, sunmi: printer, star: printer })
  Object.assign(pos, { getplatform: () => 'browser', print_out, print_again })
  store.set('select_printer', '1')
  store.set('getToken', 'T')
  store.set('clang', '_en')
})

it("never mixes two customers' receipts", async () => {
  // A job now takes a timer's turn, so the second order is given while the first is still
  // printing.
  answers.mockImplementation(() => settled().then(() => null))
  print_order_receipts(order('a'), 1)
  print_order_receipts(order('b'), 1)
  await vi.waitFor(() => expect(paper).toEqual(['a1', 'a2', 'b1', 'b2']))
  expect(told()).toBe(false)
})

it('tells what did not come out, and prints only that again', async () => {
  answers.mockImplementation(async ({ text }) => (text.includes('a2') ? 'Out of paper' : null))
  print_order_receipts(order('a'), 2)
  print_order_receipts(order('b'), 1)
  await settled()
  expect(told()).toBe('Out of paper')
  // `splice(0)` also empties the paper, so the check at the end sees only what is printed again.
  // The order had two copies, so a2 is missing twice.
  expect(paper.splice(0)).toEqual(['a1', 'a1', 'b1', 'b2'])

  answers.mockResolvedValue(null)
  print_again()
  // Checked before any waiting: the notice goes as soon as staff ask again, not when the paper is
  // out.
  expect(told()).toBe(false)
  await settled()
  expect(paper).toEqual(['a2', 'a2'])
})

it('has no printer wait for another, and prints again only what neither has printed', async () => {
  const plan = (): Job[] => [
    { road: 'usb', text: 'a' },
    { road: 'star', text: 'b', drawer: true },
  ]
  // Will hold the function that settles the usb job, so that printer hangs until the test ends the
  // wait.
  let fail = (_: Outcome) => {}
  answers.mockImplementation(async ({ road, text }) =>
    road === 'usb' ? new Promise((done) => (fail = done)) : text ? 'Out of paper' : null,
  )
  print_out(plan)
  await settled()
  // The star printer refused the receipt, so its drawer was asked for alone, with an empty text,
  // while usb was still pending.
  expect(answers).toHaveBeenLastCalledWith({ road: 'star', text: '', drawer: true })
  expect(told()).toBe('Out of paper')
  fail('Switched off')
  await settled()
  // The later failure replaces the reason shown.
  expect([told(), el('unprinted_count').textContent]).toEqual(['Switched off', ''])

  paper.length = 0
  answers.mockResolvedValue(null)
  print_again()
  await settled()
  expect(paper).toEqual(['a', 'b'])
})

it('has staff who sign out wait for the paper', async () => {
  answers.mockImplementation(() => settled().then(() => null))
  print_order_receipts(order('a'), 1)
  // There is no `settled` here: `atRest` itself must wait until both jobs have finished.
  await atRest()
  expect(paper).toEqual(['a1', 'a2'])
})

it('keeps a receipt that no printer takes until one is chosen', async () => {
  store.remove('select_printer')
  // With this set, a receipt that finds no printer is reported as missing. The next test doesn't
  // set it, and expects silence.
  store.set('had_printer', '1')
  print_order_receipts(order('a'), 1)
  await settled()
  expect(told()).toContain('choose one')
  print_again()
  await settled()
  expect(told()).toContain('choose one')

  // The printer was asleep, and is found by the next try.
  printers.sunmi = { ...printer, find: async () => store.set('select_printer', '1') }
  // `find` chooses the printer during this try, so the kept receipts come out without another tap.
  print_again()
  await settled()
  expect(paper).toEqual(['a1', 'a2'])
  expect(told()).toBe(false)
})

it('reports no missing receipts where there never was a printer, and prints the last one once there is', async () => {
  store.remove('select_printer')
  // These are two separate sales, so only the receipts of b count as the last ones.
  for (const name of ['a', 'b']) printSale(() => print_order_receipts(order(name), 1), name)
  await settled()
  expect(told()).toBe(false)
  store.set('select_printer', '1')
  print_last()
  await settled()
  expect([paper, told()]).toEqual([['b1', 'b2'], false])
})

describe('the last sale’s receipts', () => {
  const sell = (sale: string, ...orders: string[]) =>
    printSale(() => {
      for (const name of orders) print_order_receipts(order(name), 1)
    }, sale)
  const eco = () => append(document.body, html`<input id="sel_eco" value="1">`)

  // The second sale replaces the first, even if it printed nothing. Two calls with the same sale
  // add up, as b and c do, and a report is no sale, so a1 and a2 stay the last receipts.
  it.each<[string, () => unknown, string[]]>([
    ['two orders', () => sell('2nd', 'b', 'c'), ['b1', 'b2', 'c1', 'c2']],
    ['two orders, one of them refused at first', () => [sell('2nd', 'b'), sell('2nd', 'c')], ['b1', 'b2', 'c1', 'c2']],
    ['eco mode, until somebody asks for paper', () => [eco(), sell('2nd', 'b')], ['b1', 'b2']],
    ['none', () => sell('2nd'), []],
    ['a report since', () => print_out(() => [{ road: 'usb', text: 'report' }]), ['a1', 'a2']],
  ])('come out once more, and nobody else’s: %s', async (_, next, expected) => {
    // The first sale's receipts fail and are still missing when the next sale comes, yet must not
    // come out with it.
    answers.mockImplementation(async ({ text }) => (text.includes('a') ? 'Out of paper' : null))
    sell('1st', 'a')
    next()
    await settled()
    answers.mockResolvedValue(null)
    paper.length = 0
    print_last()
    await settled()
    expect(paper).toEqual(expected)
    // The info toast has to appear exactly when there is nothing to print.
    expect(!!document.querySelector('.toast.info')).toBe(!expected.length)
  })

  it('are still missing after a reload, when staff may choose another printer', async () => {
    answers.mockImplementation(async ({ text }) => (text.includes('2') ? 'Out of paper' : null))
    const texts = { ...order('a'), print_other: { '1': 'other1', '2': 'other2' } }
    print_order_receipts(texts, 1)
    await settled()
    answers.mockResolvedValue(null)
    // Kept aside because printing again removes the entry, and the loop needs it twice.
    const kept = store.get('unprinted')
    for (const [choice, expected] of [
      ['1', ['a2']],
      ['2', ['other1', 'other2']],
    ] as const) {
      // Forgetting, putting the entry back and restoring it stands for a reload of the page.
      forget_unprinted()
      store.set('unprinted', kept)
      restore_unprinted()
      expect(told()).toBe('Out of paper')
      // On the same printer only a2 was missing. On the other one both receipts come out, with the
      // texts from `print_other`.
      store.set('select_printer', choice)
      paper.length = 0
      print_again()
      await settled()
      expect([paper, told(), store.has('unprinted')]).toEqual([expected, false, false])
    }
  })
})

describe('the drawer', () => {
  const job: Job = { road: 'star', text: 'receipt', drawer: true }
  /** How often the drawer was asked to open. */
  const opened = () => answers.mock.calls.filter(([{ drawer }]) => drawer).length

  it('opens for a sale though the printer has no paper, and not once more when that is printed again', async () => {
    answers.mockImplementation(async ({ text }) => (text ? 'Out of paper' : null))
    await print_out(() => [{ road: 'star', text: 'copy' }, job])
    expect(answers).toHaveBeenLastCalledWith({ road: 'star', text: '', drawer: true })
    expect(told()).toBe('Out of paper')

    // The reset also clears the recorded calls, so `opened` counts only the second round.
    answers.mockReset().mockResolvedValue(null)
    print_again()
    await settled()
    // The empty text is from the drawer that opened alone in the first round.
    expect(paper).toEqual(['', 'copy', 'receipt'])
    expect(opened()).toBe(0)
  })

  it('does not open again for a copy that fails, once it has opened with the first', async () => {
    answers.mockImplementation(async ({ text }) => (text === 'copy' ? 'Out of paper' : null))
    await print_out(() => [job, { ...job, text: 'copy' }])
    // Both jobs ask for the drawer. Had it been opened once more by itself, an empty text would
    // follow 'receipt'.
    expect([paper, told()]).toEqual([['receipt'], 'Out of paper'])
  })

  // No text is lost here, so a toast tells staff and the notice stays hidden.
  it('leaves nothing to print again if only the drawer fails', async () => {
    answers.mockResolvedValue('No drawer')
    await print_out(() => [{ ...job, text: '' }])
    expect(told()).toBe(false)
    expect(document.querySelector('.toast')!.textContent).toContain('The drawer did not open')
  })
})

it('survives a driver that fails by mistake', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Only the first call throws. It costs order a both receipts, while order b still prints, and
  // staff read a general message instead of the error's own.
  answers.mockRejectedValueOnce(new TypeError('no such printer'))
  print_order_receipts(order('a'), 1)
  print_order_receipts(order('b'), 1)
  await settled()
  expect(told()).toBe('The printer failed')
  expect(paper).toEqual(['b1', 'b2'])
})

it.each([
  ['the earlier plug-in', { starprnt: { openCashDrawer: vi.fn() } }],
  ['none', {}],
])('a top-up by phone in eco mode asks %s to open the drawer', async (_, plugins: Record<string, object>) => {
  window.nativeBridge = { getPlatform: () => 'ios', plugins }
  Object.assign(pos, { getplatform: () => 'iOS' })
  printers.star = { ...printer, health: () => ({ ready: true, text: ['', ''] }) }
  document.body.append(Object.assign(document.createElement('input'), { id: 'sel_eco', value: '1' }))
  print_voucher_receipts({ status: 300, print_mpos: 'a' }, 'top_up_tel')
  await settled()
  // Without a plug-in this loop has nothing to check, and the test rests on the last line: no
  // paper and no notice.
  for (const { openCashDrawer } of Object.values(plugins) as { openCashDrawer: unknown }[]) {
    expect(openCashDrawer).toHaveBeenCalledWith(null, 'StarPRNT')
  }
  expect([paper, told()]).toEqual([[], false])
})
