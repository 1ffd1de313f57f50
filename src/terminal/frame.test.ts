/*
 * Pins down the exact text of the frames that go to the terminal, and how received text is cut,
 * checked, read and acknowledged. The requests supply the items, and buildFrame adds the number,
 * the check value and the length, so a change in the order or spelling of an item shows up here
 * too.
 */
import { expect, it } from 'vitest'
import { ackFor, buildFrame, cutFrames, isAck, isWhole, parseFrame } from './frame.ts'
import {
  balanceRequest,
  isAmount,
  logoffRequest,
  logonRequest,
  reloadRequest,
  saleRequest,
  settlementRequest,
  summaryRequest,
  voidRequest,
} from './requests.ts'

// The numbers are XOR and LEN. LEN counts from the comma after the start mark to the comma after
// the XOR item: for LOGON 1 + 12 + 22 + 9 = 44.
it.each([
  [logonRequest, '"CMD=LOGON"', 86, 44],
  [logoffRequest, '"CMD=LOGOFF"', 24, 45],
  [balanceRequest, '"CMD=BALANCE","RECORDSUM=1"', 51, 60],
  [summaryRequest, '"CMD=GETSUM"', 14, 45],
  [settlementRequest, '"CMD=GETTOTAL","CMDVER=V1.0"', 100, 62],
  [
    saleRequest('simplepay', '19.9', true),
    '"CMD=SALE","PAYTYPE=BARCODE","DISCOUNTENABLE=Y","AMT=1990","AMTTYPE=MOP","DETAIL=Y"',
    83,
    116,
  ],
  [saleRequest('macaupass', '300.0', false), '"CMD=SALE","AMT=30000","AMTTYPE=MOP","DETAIL=Y"', 40, 80],
  [
    saleRequest('simplepay', '300.0', false),
    '"CMD=SALE","PAYTYPE=BARCODE","AMT=30000","AMTTYPE=MOP","DETAIL=Y"',
    53,
    98,
  ],
  [
    reloadRequest('mpay', '50'),
    '"CMD=RELOAD","PAYTYPE=MPAY","AMT=50","AMTTYPE=MOP","PURSETYPE=MOP","DETAIL=Y"',
    74,
    110,
  ],
  [
    voidRequest('12.5', '000123', 'T0000001'),
    '"CMD=VOID","AMT=12.5","PAYTYPE=BARCODE","INVOICENO=000123","DETAIL=Y","TERMINALID=T0000001"',
    46,
    124,
  ],
])('writes %j', (request, items, xor, length) => {
  const frame = `"<START>",${items},"TXNNO=1700000000000","XOR=${xor}","LEN=${length}","<END>"`
  expect(buildFrame(request, '1700000000000')).toBe(frame)
  // D to B changes the check value by 6, from 86 to 80 for LOGON, while the length stays. Only the
  // first CMD is replaced: in the settlement frame, changing CMDVER as well would cancel the
  // difference.
  expect([isWhole(frame), isWhole(frame.replace('CMD', 'CMB'))]).toEqual([true, false])
})

it('writes the amount of a card sale in cents, and that of a reload as typed', () => {
  const at = '1729852382199'
  expect(buildFrame(saleRequest('macaupass', '19.9', true), at)).toContain(
    '"AMT=1990","DISCOUNTENABLE=Y","AMTTYPE=MOP","DETAIL=Y","TXNNO=1729852382199","XOR=66","LEN=98"',
  )
  expect(buildFrame(reloadRequest('macaupass', '50'), at)).toContain('"AMT=50"')
  // The check value isn't padded: a single digit makes LEN one less than two digits would.
  expect(buildFrame(reloadRequest('macaupass', '50'), at)).toContain('"XOR=2","LEN=94"')
})

const [one, two] = [logonRequest, balanceRequest].map((request) => buildFrame(request, '7')) as [string, string]
// The rest is what the next read continues. Noise before a frame is dropped, but noise after it
// stays in the rest until another end mark comes.
it.each([
  ['two in one read', one + two, [one, two], ''],
  ['a part of one', one.slice(0, 20), [], one.slice(0, 20)],
  ['noise around one', `??${one}\r\n`, [one], '\r\n'],
  ['one that broke off', one.slice(0, 20) + two, [two], ''],
])('cuts %s', (_, text, frames, rest) => {
  expect(cutFrames(text)).toEqual({ frames, rest })
})

it('reads what a frame says, and acknowledges all but acknowledgements', () => {
  const frame = '"<START>","STATUS=A","NOTE=a=b","EMPTY","TXNNO=42","<END>"'
  expect(parseFrame(frame)).toEqual({ STATUS: 'A', NOTE: 'a', EMPTY: '', TXNNO: '42' })
  // An acknowledgement is its own acknowledgement, which is how isAck knows it.
  const ack = ackFor(frame)!
  expect([ack, isAck(ack), isAck(frame)]).toEqual(['"<START>","TXNNO=42","<END>"', true, false])
  expect(ackFor('"<START>","STATUS=A","<END>"')).toBeUndefined()
})

// The quote in the sixth text would end the AMT item and begin a second CMD. Number would take
// "1e3" as 1000, so the check has to look at the characters.
it.each([
  ['19.90', true],
  ['50', true],
  ['1.234', false],
  ['1e3', false],
  ['-5', false],
  ['5","CMD=VOID', false],
  ['', false],
])('an amount "%s" may go to the terminal: %s', (text, may) => {
  expect(isAmount(text)).toBe(may)
})
