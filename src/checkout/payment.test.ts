/*
 * Pins down how a payment reacts to what staff pick and type, and to a new total or a payment by
 * credit or terminal. The payments start from `open`, go through `pick`, `retyped` or `fold`, and
 * are then read as text or amounts. Tables hold the worked cases. The last two tests go further:
 * one compares sequences of steps with a plain list of amounts, the other tries random amounts.
 */
import fc from 'fast-check'
import { expect, it } from 'vitest'
import { cents } from '../lib/money.ts'
import {
  amountText,
  cashIn,
  cashWithChange,
  confirmed,
  counted,
  credit,
  due,
  fold,
  isPaid,
  onDelivery,
  overpays,
  type Payment,
  paymentText,
  pick,
  retyped,
  terminal,
} from './payment.ts'

/**
 * Folds the total into an empty payment, along with what credit and the terminal have paid. So
 * `open('100.0', 30)` leaves 70 due.
 */
const open = (total: string, byCredit = 0, byTerminal = 0): Payment =>
  fold({ total: '0', given: {} }, total, { [credit]: byCredit, [terminal]: byTerminal })
const [cash, card] = ['現金支付', '信用卡']
/** Credit had paid, but its answer was lost. So staff took the money again by another method. */
const paidTwice = (method: string, received: string): Payment =>
  fold(confirmed(pick(open('100.0'), method, received)), '100.0', { [credit]: 100, [terminal]: 0 })

// Picks are taken from left to right, and an empty amount stands for whatever is still due. In the
// text, a "+" at the end means that a rest is open. With two notes of 100 for 130, the second adds
// to the first: 200 received, 70 back.
it.each<[what: string, Payment, picks: [received: string, method: string][], text: string, due: number]>([
  ['everything in cash', open('100.0'), [['', cash]], '現金支付[$100.0]', 0],
  ['nothing to pay', open('0.0'), [['', cash]], '現金支付[$0.0]', 0],
  ['money back for returned goods', open('-10.0'), [['', cash]], '現金支付[$-10.0]', 0],
  ['a part', open('100.0'), [['50', cash]], '現金支付[$50]+', 50],
  [
    'two halves',
    open('100.0'),
    [
      ['50', cash],
      ['50.0', card],
    ],
    '現金支付[$50]+信用卡[$50]',
    0,
  ],
  [
    'a part corrected',
    open('100.0'),
    [
      ['50', cash],
      ['30', cash],
    ],
    '現金支付[$30]+',
    70,
  ],
  [
    'the rest by the same method',
    open('68.0'),
    [
      ['61.2', cash],
      ['', cash],
    ],
    '現金支付[$68.0]',
    0,
  ],
  [
    'another method instead',
    open('100.0'),
    [
      ['', cash],
      ['', card],
    ],
    '信用卡[$100.0]',
    0,
  ],
  ['change', open('100.0'), [['500', cashWithChange]], '現金支付找續[$500] > 找續[$400.0]', 0],
  [
    'a note for the rest, after a part by card',
    open('100.0'),
    [
      ['50', card],
      ['100', cashWithChange],
    ],
    '信用卡[$50]+現金支付找續[$100] > 找續[$50.0]',
    0,
  ],
  [
    'the same with cents',
    open('68.0'),
    [
      ['10.25', card],
      ['100', cashWithChange],
    ],
    '信用卡[$10.25]+現金支付找續[$100] > 找續[$42.25]',
    0,
  ],
  [
    'two notes, one after the other',
    open('130.0'),
    [
      ['100', cash],
      ['100', cashWithChange],
    ],
    '現金支付找續[$200] > 找續[$70.0]',
    0,
  ],
  [
    'another wallet, after cash and one that was declined',
    open('130.0'),
    [
      ['50', cash],
      ['', card],
      ['', '支付寶'],
    ],
    '現金支付[$50]+支付寶[$80]',
    0,
  ],
  [
    'a card after all, instead of a note that gave change',
    open('130.0'),
    [
      ['50', '支付寶'],
      ['100', cashWithChange],
      ['', card],
    ],
    '支付寶[$50]+信用卡[$80]',
    0,
  ],
  [
    'the same notes once more, as they stand beside the change',
    open('130.0'),
    [
      ['100', cash],
      ['50', cashWithChange],
      ['150', cashWithChange],
    ],
    '現金支付找續[$150] > 找續[$20.0]',
    0,
  ],
  ['credit alone', open('100.0', 30), [], '現金購物禮券[$30]+', 70],
  ['credit and cash', open('100.0', 30), [['', cash]], '現金購物禮券[$30]+現金支付[$70]', 0],
  ['more than the credit leaves', open('100.0', 30), [['100', cash]], '現金購物禮券[$30]+現金支付[$70]', 0],
  [
    'tenths',
    open('35.3'),
    [
      ['20', cash],
      ['15.3', card],
    ],
    '現金支付[$20]+信用卡[$15.3]',
    0,
  ],
])('%s', (_, payment, picks, text, rest) => {
  // Each pick starts from the result of the one before, so the order within a row matters.
  for (const [received, method] of picks) payment = pick(payment, method, received)
  expect(paymentText(payment)).toBe(text)
  expect(due(payment)).toBe(rest)
  expect(isPaid(payment)).toBe(rest === 0)
})

// With 30 by credit, only 70 of 100 is due, so 80 is too much. In the last row cash has already
// taken everything, yet 500 still counts as more, since a method that took the whole rest can be
// replaced.
it.each([
  [open('99.5'), '99.9', true],
  [open('99.5'), '99', false],
  [open('99.5'), '99.5', false],
  [open('99.5'), '', false],
  [open('100.0', 30), '80', true],
  [open('100.0', 0, 30), '70', false],
  [open('-10.0'), '5', false],
  [pick(open('100.0'), cash, ''), '500', true],
])('%o: %s is more than is due: %s', (payment, received, more) => {
  expect(overpays(payment, received)).toBe(more)
  // A card gives no change, so picking it has to report the same amounts as exceeded.
  expect(pick(payment, card, received).exceeded).toBe(more)
})

/**
 * Notes of 100 and 50 for 130: 150 received and 20 back. Typing 180 no longer fits that change, so
 * the whole entry has to go.
 */
const twoNotes = pick(pick(open('130.0'), cash, '100'), cashWithChange, '50')

// Typing an amount drops the method that took the whole rest if the amount is more than it can
// take, but leaves a typed part alone: after 50 by card and the rest in cash, typing 100 keeps
// only the card's 50. Change stays only while the amount equals the cash it was worked out from.
it.each<[what: string, before: Payment, received: string, text: string]>([
  ['a part of what is due', pick(open('68.0'), cash, ''), '50', '現金支付[$68.0]'],
  ['more', pick(open('68.0'), card, ''), '500', ''],
  ['more than the rest, after a part by card', pick(pick(open('100.0'), card, '50'), cash, ''), '100', '信用卡[$50]+'],
  ['more, beside credit', pick(open('100.0', 30), cash, ''), '100', '現金購物禮券[$30]+'],
  ['more, though credit has paid it all', open('100.0', 100), '500', '現金購物禮券[$100]'],
  ['another amount than the change is for', pick(open('68.0'), cashWithChange, '500'), '100', ''],
  ['another amount beside change for two notes', twoNotes, '180', ''],
  ['the same once more', pick(open('68.0'), cashWithChange, '500'), '500', '現金支付找續[$500] > 找續[$432.0]'],
])('keeps of a payment what still holds once the customer hands over %s', (_, before, received, text) => {
  expect(paymentText(retyped(before, received))).toBe(text)
})

/** $30 in cash, and the rest by credit. */
const thenCredit = fold(pick(open('68.0'), cash, '30'), '68.0', { [credit]: 38, [terminal]: 0 })

// A typed part outlives a new total, while a method that took the whole rest must be picked again,
// as staff agreed to another amount. Cash that becomes too much turns into change: 61.2 less 38 by
// credit leaves 23.2, so 30 in cash gives 6.8 back.
it.each<[what: string, before: Payment, total: string, byCredit: number, text: string]>([
  ['a part stays when more is sold', pick(open('100.0'), cash, '50'), '120.0', 0, '現金支付[$50]+'],
  ['and when credit joins it', pick(open('100.0'), cash, '50'), '100.0', 50, '現金購物禮券[$50]+現金支付[$50]'],
  ['cash stays beside the credit that paid the rest', thenCredit, '98.0', 38, '現金購物禮券[$38]+現金支付[$30]+'],
  ['cash stays once that credit is given back', thenCredit, '68.0', 0, '現金支付[$30]+'],
  ['cash that is too much gives change', thenCredit, '61.2', 38, '現金購物禮券[$38]+現金支付找續[$30] > 找續[$6.8]'],
  ['a card payment stays, and gives no change', pick(open('100.0'), card, '50'), '40.0', 0, '信用卡[$50]'],
  ['a method that paid all has to be picked again', pick(open('100.0'), cash, ''), '120.0', 0, ''],
  ['and one that paid the rest', pick(pick(open('100.0'), card, '50'), cash, ''), '120.0', 0, '信用卡[$50]+'],
  ['and one beside credit that is given back', pick(open('100.0', 30), cash, ''), '100.0', 0, ''],
  ['nothing changed', pick(open('100.0', 30), cash, ''), '100.0', 30, '現金購物禮券[$30]+現金支付[$70]'],
  [
    'change follows the total',
    pick(open('100.0'), cashWithChange, '500'),
    '120.0',
    0,
    '現金支付找續[$500] > 找續[$380.0]',
  ],
  ['cash pays it all once credit is given back', paidTwice(cash, ''), '100.0', 0, '現金支付[$100.0]'],
  ['and then gives the same change', paidTwice(cashWithChange, '120'), '100.0', 0, '現金支付找續[$120] > 找續[$20.0]'],
  ['the sale shrank below the credit', open('100.0', 30), '20.0', 30, '現金購物禮券[$30]'],
])('%s', (_, before, total, byCredit, text) => {
  expect(paymentText(fold(before, total, { [credit]: byCredit, [terminal]: 0 }))).toBe(text)
})

// Credit and the second method hold 100 each, 200 together. At a total of 130, the 70 too much can
// come out of the cash as change. At 40 it would be 160, more than the cash received, so it stays
// as a due amount below 0. A card gives no change at all.
it.each([
  ['the same', cash, '100.0', '現金購物禮券[$100]+現金支付找續[$100] > 找續[$100.0]', 0],
  ['less', cash, '40.0', '現金購物禮券[$100]+現金支付[$100.0]', -160],
  ['more', cash, '250.0', '現金購物禮券[$100]+現金支付[$100.0]+', 50],
  ['a little more', cash, '130.0', '現金購物禮券[$100]+現金支付找續[$100] > 找續[$70.0]', 0],
  ['the same, but not in cash', card, '100.0', '現金購物禮券[$100]+信用卡[$100.0]', -100],
])('keeps all that was paid twice when the sale costs %s', (_, method, total, text, rest) => {
  const now = fold(paidTwice(method, ''), total, { [credit]: 100, [terminal]: 0 })
  expect([paymentText(now), due(now)]).toEqual([text, rest])
})

// Of the 120 in cash, 20 was change from the start and the other 100 is owed back as well, so only
// the credit counts towards the sale.
it('counts no cash once credit has paid all, but still tells how much was received', () => {
  const payment = paidTwice(cashWithChange, '120')
  expect([counted(payment), cashIn(payment)]).toEqual([{ [credit]: '100' }, 120])
})

// A single dot at the end must survive, or nobody could type the cents after it.
it.each([
  ['1,000', '1000'],
  ['35..', '35.'],
  ['35.3.', '35.3'],
])('%s is typed as %s', (text, amount) => {
  expect(amountText(text)).toBe(amount)
})

/**
 * One thing that can happen at the till: staff pick a method with a typed or empty amount, the
 * total changes, or the terminal takes a further payment.
 */
type Step = { gives: string; by: string } | { total: number } | { byTerminal: number }

it('knows in every order of steps what was handed over', () => {
  const ways = [cash, card, onDelivery]
  // The amounts are chosen around the first total of 130: 50 is a part, 200 calls for change, and
  // the totals 68 and 198 lie on either side.
  const steps: Step[] = [
    ...ways.flatMap((by) => ['', '50'].map((gives) => ({ gives, by }))),
    ...['100', '200'].map((gives) => ({ gives, by: cashWithChange })),
    ...[68, 198].map((total) => ({ total })),
    { byTerminal: 30 },
  ]

  // Failures are gathered rather than thrown, so that the final check lists the steps of each one
  // with the amounts the payment claimed.
  const wrong: unknown[] = []

  /** Takes the steps, and keeps a plain list of payments to compare. False: no more steps need to be tried after them. */
  function play(all: readonly Step[]): boolean {
    let [total, byTerminal] = [130, 0]
    let payment = open('130.0')
    // Holds what was received, before change. Both cash methods share one entry.
    const given = new Map<string, number>()
    /** The method that was picked for the whole rest. */
    let rest = ''
    // Below 0, this is the change: 200 in cash for 130 gives -70.
    const due = () => total - byTerminal - [...given.values()].reduce((one, other) => one + other, 0)
    for (const step of all) {
      if ('gives' in step) {
        const typed = Number(step.gives)
        const method = step.by === cashWithChange ? cash : step.by
        // Has to be read before the deletions below, which alter what is due.
        const hasChange = due() < 0
        // Typing comes before picking, so `overpays` must judge the payment that typing has left.
        if (typed) payment = retyped(payment, step.gives)
        // The change method is only tried with an amount that is too much, and the others only
        // with one that isn't.
        if (overpays(payment, step.gives) !== (step.by === cashWithChange)) return false
        // If there is change, staff correct the received cash.
        if (hasChange && typed && typed !== given.get(cash)) given.delete(cash)
        if (due() <= 0 && !rest) return false
        // The new method takes the place of the one that paid the whole rest. If cash took all
        // 130, its removal makes 130 due again for the card.
        if (due() <= 0) given.delete(rest)
        // Only notes that call for change add to earlier cash. Any other pick replaces what the
        // same method gave before.
        const before = step.by === cashWithChange ? (given.get(cash) ?? 0) : 0
        if (!before) given.delete(method)
        if (due() <= 0) return false
        const paid = typed || due()
        // Covering all that is due makes this the method for the rest, even if the amount was
        // typed.
        rest = step.by !== cashWithChange && paid >= due() ? method : ''
        given.set(method, before + (rest ? due() : paid))
        payment = pick(payment, step.by, step.gives)
      } else {
        // Leaves out steps that would change nothing, and terminal payments above what is due.
        if ('total' in step ? step.total === total : due() < step.byTerminal) return false
        if ('total' in step) total = step.total
        else byTerminal += step.byTerminal
        // A new total or terminal payment undoes the method for the whole rest, and payment on
        // delivery even where it was only a part. Other typed parts stay.
        for (const chosen of [rest, onDelivery]) given.delete(chosen)
        rest = ''
        // `fold` gets the terminal's sum so far, not just this step's share.
        payment = fold(payment, total.toFixed(1), { [credit]: 0, [terminal]: byTerminal })
      }
    }
    const said = new Map<string, number>()
    for (const [method, amount] of Object.entries(payment.given)) {
      const way = method === cashWithChange ? cash : method
      if (way !== terminal) said.set(way, (said.get(way) ?? 0) + Number(amount))
    }
    // The sizes are compared too, or a method that only the payment knows would go unnoticed.
    const isRight = said.size === given.size && [...given].every(([way, amount]) => said.get(way) === amount)
    if (!isRight) wrong.push([...all, ...said])
    return isRight
  }
  // Grows the sequences one step at a time, up to four, and replays each from the start. Those
  // that `play` turns down are not extended, which keeps the number of combinations manageable.
  let roads: Step[][] = [[]]
  for (let length = 1; length <= 4; length++)
    roads = roads.flatMap((before) => steps.map((step) => [...before, step])).filter(play)
  expect(wrong).toEqual([])
})

it('always adds up to the total, in whole cents, once nothing is due', () => {
  const tenths = fc.integer({ min: 1, max: 99999 }).map((n) => n / 10)
  const entry = fc.tuple(fc.oneof(fc.constant(''), tenths.map(String)), fc.constantFrom(cash, card, cashWithChange))
  fc.assert(
    fc.property(tenths, fc.float({ min: 0, max: 1, noNaN: true }), fc.array(entry), (total, share, entries) => {
      // Credit pays a whole number of dollars, from nothing up to the total rounded down: half of
      // 35.3 gives 17.
      let payment = open(total.toFixed(1), Math.floor(total * share))
      // The closing card pick with an empty amount takes whatever is left, so that nothing is due
      // when the sums are compared.
      for (const [received, method] of [...entries, ['', card] as const]) payment = pick(payment, method, received)
      const amounts = Object.values(counted(payment))
      // Adding in cents avoids the tiny errors of decimal fractions, such as 0.1 + 0.2.
      expect(amounts.reduce((all, one) => all + cents(one), 0)).toBe(cents(total))
      // Also rules out amounts below 0 and texts with a long tail of decimals.
      for (const one of amounts) expect(one).toMatch(/^\d+(\.\d{1,2})?$/)
    }),
  )
})
