/*
 * Holds the tables that decide which printers get the receipts of orders, of members' credit and
 * of the payment terminal, and which texts of the reply each one prints. The planner keeps the
 * ways whose `takes` accepts the settings and asks each for its receipts, so the order in a table
 * is the order of the jobs.
 */
import type { PrinterSettings, Receipt, ReceiptTexts, TerminalTexts, Texts, VoucherTexts, Way } from './receipts.ts'

type Takes = (settings: PrinterSettings) => boolean

/**
 * USB and network shut each other out through `choice`. In the app a choice of "1" or "2" matches
 * neither, since USB also wants a browser.
 */
const toUsb: Takes = ({ platform, choice }) => platform === 'browser' && (choice === '1' || choice === '2')
const toNetwork: Takes = ({ network, choice }) => network && choice !== '1' && choice !== '2'
const toSunmi: Takes = ({ sunmi }) => sunmi
const toStar: Takes = ({ star }) => star

/**
 * The default covers a missing field, `?? {}` a null one. Keys that are whole numbers come out
 * ascending: "8", "3" gives 3, then 8.
 */
const bodies = (texts: Texts = {}): Receipt[] => Object.values(texts ?? {}).map((body) => ({ body }))

/**
 * The bodies decide what prints: a head whose key has no body is dropped, while a body without a
 * head still prints.
 */
export const starReceipts = ({ print_mpos, print_mpos_head }: ReceiptTexts): Receipt[] =>
  Object.entries(print_mpos ?? {}).map(([key, body]) => ({ head: print_mpos_head?.[key], body }))

/** Outside a browser the network printer only opens its drawer. */
const inBrowser =
  <Reply>(receipts: (reply: Reply) => Receipt[]): Way<Reply>['receipts'] =>
  (reply, { platform }) =>
    platform === 'browser' ? receipts(reply) : []

/** Double height; on Star's printers also centred and plain. */
const tall = '\x1d!\x01'
const tallOnStar = '\x1bi\x01\x00\x1b\x1da\x01\x1bF\x1b5'

export const orderWays: readonly Way<ReceiptTexts>[] = [
  {
    road: 'usb',
    takes: toUsb,
    receipts: ({ print_xprinter, print_other }, { choice }) => bodies(choice === '1' ? print_xprinter : print_other),
    look: tall,
  },
  {
    road: 'network',
    takes: toNetwork,
    receipts: inBrowser(starReceipts),
    look: tallOnStar,
    papers: 'copy by copy',
    drawer: 'each copy',
    instead: 'network',
  },
  {
    road: 'sunmi',
    takes: toSunmi,
    receipts: ({ print_xprinter }) => bodies(print_xprinter),
    look: tall,
  },
  {
    road: 'star',
    takes: toStar,
    receipts: starReceipts,
    papers: 'copy by copy',
    drawer: 'at the end',
    instead: 'star',
  },
]

/**
 * A missing text becomes an empty body, which the planner drops, so the other one still prints.
 */
const two = (...texts: (string | undefined)[]): Receipt[] => texts.map((body = '') => ({ body }))
const escPosVouchers = ({ print_mpos3, print_mpos4 }: VoucherTexts) => two(print_mpos3, print_mpos4)
const starVouchers = ({ print_mpos, print_mpos2 }: VoucherTexts) => two(print_mpos, print_mpos2)

const usb: Way<VoucherTexts> = { road: 'usb', takes: toUsb, receipts: escPosVouchers }
const network: Way<VoucherTexts> = {
  road: 'network',
  takes: toNetwork,
  receipts: inBrowser(starVouchers),
  drawer: 'each copy',
  instead: 'network',
}
const sunmi: Way<VoucherTexts> = { road: 'sunmi', takes: toSunmi, receipts: escPosVouchers }
const star: Way<VoucherTexts> = { road: 'star', takes: toStar, receipts: starVouchers }
const topUp = [usb, network, sunmi, star]
/**
 * Sunmi stays in the list without `receipts`: it prints nothing, and its presence keeps the
 * planner from adding a `none` job. With `receipts: () => []`, a terminal alone would get that
 * job.
 */
const credit = [usb, network, { road: 'sunmi', takes: toSunmi } as const, star]

export type VoucherCaller = 'package' | 'top_up_qrcode' | 'top_up_tel' | 'credit' | 'refund'
/**
 * Only a top-up by phone gives the Star way an `instead`, so in eco mode the other callers get no
 * drawer job from it. The spread makes a copy, and `star` itself stays as it is.
 */
export const voucherWays: Record<VoucherCaller, readonly Way<VoucherTexts>[]> = {
  package: topUp,
  top_up_qrcode: topUp,
  top_up_tel: [usb, network, sunmi, { ...star, instead: 'older_star' }],
  credit,
  refund: credit,
}

const starSlips = ({ print_mpos, print_mpos2 }: TerminalTexts) => two(print_mpos, print_mpos2)

export const terminalWays: readonly Way<TerminalTexts>[] = [
  {
    road: 'usb',
    takes: toUsb,
    // The planner blanks only `print_mpos2` when no second slip is wanted, so USB prints both
    // slips either way.
    receipts: ({ print_xprinter1, print_xprinter2, print_other1, print_other2 }, { choice }) =>
      choice === '1' ? two(print_xprinter1, print_xprinter2) : two(print_other1, print_other2),
  },
  { road: 'network', takes: toNetwork, receipts: inBrowser(starSlips), drawer: 'each copy', instead: 'network' },
  { road: 'sunmi', takes: toSunmi },
  { road: 'star', takes: toStar, receipts: starSlips, drawer: 'at the end', instead: 'star' },
]
