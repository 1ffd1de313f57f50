/*
 * Plays random days at a counter and checks that no money of the terminal is lost or counted
 * twice. `taken` is the truth on the terminal's side, and `arrived` collects the invoices that
 * ended in a sale or were given back by staff. A fake terminal answers at once, late or never, and
 * the service may lose its reply. At the end of a day all open charges are dealt with, and both
 * lists must be equal.
 */
import fc from 'fast-check'
import { expect, it, vi } from 'vitest'
import { openCounter } from '../credit/credit-fixture.ts'
import { store } from '../lib/store/store.ts'
import { lost } from '../page-fixture.ts'
import { codeOfSale } from '../sale/code.ts'
import { handleMacauPassData, unsettled } from '../terminal/command.ts'
import { buildFrame, parseFrame } from '../terminal/frame.ts'
import { line } from '../terminal/line.ts'
import { invoiceOf } from '../terminal/replies.ts'
import { saleRequest } from '../terminal/requests.ts'
import { complete_charge, forget_charge } from './open-charges.ts'
import { moveMoney } from './settle.ts'

/** What may happen at a counter, in any order. */
const events = fc.oneof(
  fc.record({
    does: fc.constant('charge' as const),
    takes: fc.boolean(),
    answers: fc.constantFrom('now', 'late', 'never'),
    recorded: fc.boolean(),
  }),
  fc.constant({ does: 'speak late' as const }),
  fc.constant({ does: 'end the sale' as const }),
  fc.record({ does: fc.constant('see to it' as const), counts: fc.boolean() }),
)

it('every charge that the terminal made ends in exactly one sale, or with staff who gave it back', async () => {
  vi.useFakeTimers()
  await fc.assert(
    fc.asyncProperty(fc.array(events, { maxLength: 14 }), async (day) => {
      const counter = openCounter()
      // The runs share one store, so an open charge of an earlier day would otherwise count for
      // this one.
      localStorage.removeItem('open_charges')
      /** The truth, as the terminal knows it: number of the command to its invoice, if it took the money. */
      const taken = new Map<string, string>()
      const arrived: string[] = []
      // Answers that the terminal has yet to give, oldest first.
      const late: (() => void)[] = []
      const settled = () => vi.advanceTimersByTimeAsync(100)

      const endSale = () => {
        const payments = Object.values(store.get('use_macaupass_ecr_payment_array')).flatMap(Object.keys)
        arrived.push(...payments.map(invoiceOf))
        // Without its code the sale is over, and the next charge gets a new one.
        for (const key of ['use_macaupass_ecr_payment_array', 'sale_code'] as const) store.remove(key)
      }
      const seeToIt = async (counts: boolean) => {
        const [charge] = unsettled()
        if (!charge) return
        const invoice = taken.get(charge.id.replace('+', ''))
        // Staff read the true invoice from the slip, or cancel the question if there was no
        // charge.
        vi.mocked(window.prompt).mockReturnValue(invoice ?? null)
        // A charge without an answer is completed if the terminal took the money, an approved one
        // in any case, and a recorded one if `counts` says so.
        if (charge.state === 'asked' ? invoice : charge.state === 'approved' || counts) await complete_charge()
        else {
          // The service has this charge but no sale does, so forgetting it means that staff gave
          // the money back.
          if (charge.state === 'recorded') arrived.push(invoice!)
          await forget_charge()
        }
        await settled()
      }

      for (const event of day) {
        if (event.does === 'charge') {
          if (!event.recorded) counter.fates.push(lost)
          line.send = async (frame) => {
            const { TXNNO = '' } = parseFrame(frame)
            // `taken` grows with each charge that is made, so the invoices run 1000, 1001 and so
            // on without repeating.
            const invoice = String(1000 + taken.size)
            if (event.takes) taken.set(TXNNO, invoice)
            const items = event.takes
              ? ['STATUS=A', 'CARDTYPE=85', 'TXNDATE=1', `INVOICENO=${invoice}`, 'TOTALAMT=5.00']
              : ['STATUS=R', 'RETCODE=203']
            const speak = () => handleMacauPassData(parseFrame(buildFrame(items, TXNNO)))
            if (event.answers === 'now') setTimeout(speak, 10)
            if (event.answers === 'late') late.push(speak)
          }
          const money = { kind: 'macaupass', amount: '5', purpose: 'sale', sale: codeOfSale() } as const
          const moved = moveMoney(money, saleRequest('macaupass', '5', true), '')
          // Long enough for the request to give up on a terminal that stays silent.
          await vi.advanceTimersByTimeAsync(21_000)
          await moved
          // A refused charge uses up no fate. Left in place, it would hit a later event.
          counter.fates.length = 0
        } else if (event.does === 'speak late') late.shift()?.()
        else if (event.does === 'end the sale') endSale()
        else await seeToIt(event.counts)
        await settled()
      }
      for (const speak of late) speak()
      await settled()
      for (let open = unsettled().length; open; open = unsettled().length) await seeToIt(true)
      endSale()
      // A charge that was counted twice would appear twice in `arrived`, and a lost one not at
      // all.
      expect(arrived.sort()).toEqual([...taken.values()].sort())
    }),
    { numRuns: 60 },
  )
  vi.useRealTimers()
}, 60_000)
