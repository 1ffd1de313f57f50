import { lastOf } from '../lib/lists.ts'
import { isCovered } from '../lib/page/covers.ts'
import { selectText } from '../lib/page/fields.ts'
import { noteMove } from '../lib/page/moved.ts'
import { el, setText } from '../lib/page/page.ts'
import { agreedAllTheSame } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { pos } from '../pos.ts'
import { inCart } from './in-cart.ts'
import { hasCatalogue, namesOne } from './items.ts'
import { foundBy, showFound } from './results.ts'

/** Codes that were scanned before the catalogue was loaded. */
let early: string[] = []

function hold(codes: string[]): void {
  early = codes
  setText('#early_scans', codes.join(', '))
}

/** Codes that are scanned while staff are asked whether to leave the cart; undefined at other times. */
let next: string[] | undefined

/**
 * Warns that some scanned goods may not be in the cart: their codes are unknown, or staff still have to choose a product or its
 * options.
 */
function askToCheck(codes: string): void {
  const [zh, en] = ['請核對這些條碼是否已加入購物車：', 'Please check that these codes are in the cart: ']
  toast.warning(t(zh, en) + codes, 10_000)
}

/**
 * The last scanned code, if it sold nothing. `pieces` tells how many of the found products were in the cart: that changes if
 * staff tap one.
 */
let unsold: { code: string; pieces?: string } | undefined
const piecesOf = (code: string) =>
  foundBy(code)
    ?.map((id) => inCart(id).count)
    .join()

/**
 * Sells the product of a code. If the code names none, or several, staff see a list of what it has found. A warning follows if
 * something covers the list, or if they scan on without choosing.
 */
function sellNext(code: string): void {
  const passed = unsold && unsold.code !== code && piecesOf(unsold.code) === unsold.pieces ? unsold.code : ''
  pos.searchproduct(code, true)
  const found = foundBy(code)
  const isUnsold = found && !namesOne(code, found)
  // Checked only now, since the list may have been hidden until the search.
  const isBehind = isCovered() || document.body.matches('.show-drawer')
  const isSeen = isUnsold && !isBehind && el('search_result').offsetParent
  unsold = isSeen ? { code, pieces: piecesOf(code) } : undefined
  if (passed) askToCheck(passed)
  if (isUnsold && !isSeen) askToCheck(code)
}

function sell(code: string): void {
  if (next) {
    next.push(code)
    return
  }
  if (hasCatalogue()) {
    const products = el('search_result')
    const first = products.firstChild
    sellNext(code)
    // Drop taps meant for an old tile: staff may tap while they scan.
    if (products.firstChild !== first) noteMove('.tiles')
    return
  }
  hold([...early, code])
  showFound('main', code)
}

export function sell_scanned(code: string): void {
  sell(code)
  const field = el('search_input')
  if (document.activeElement !== field) return
  // If the code stayed in the field, the next word would be added to it.
  if (namesOne(code, foundBy(code) ?? [])) field.value = ''
  else selectText(field)
}

/**
 * Sells the codes that waited for the catalogue. If it didn't come, they go on waiting, and staff see how to load it.
 */
export function sell_early_scans(): void {
  if (!hasCatalogue()) {
    showFound('main', lastOf(early) ?? '')
    return
  }
  const codes = early
  hold([])
  const left = codes.filter((code) => !pos.searchproduct(code, true))
  // The list shows only what the last code has found. A warning names the earlier codes that sold nothing.
  const unseen = left.filter((code) => code !== lastOf(codes)).join(', ')
  if (unseen) askToCheck(unseen)
}

/** Parks or clears a cart, if staff agree. Codes that are scanned while they decide go into the cart that is there afterwards. */
export async function scan_for_next(mayLeave: () => Promise<boolean>, leave: () => void): Promise<void> {
  const leaveIfAgreed = async () => {
    // The terminal may have confirmed a payment for this cart while staff were asked.
    if ((await mayLeave()) && !pos.warn_of_taken_money()) leave()
  }
  next = []
  await leaveIfAgreed().finally(() => {
    const codes = next!
    next = undefined
    if (!codes.length) return
    hold([...early, ...codes])
    sell_early_scans()
  })
}

/** Forgets the first `asked` codes that wait for the catalogue. Any later ones are the next customer's. */
export function forget_early_scans(asked = early.length): void {
  hold(early.slice(asked))
  unsold = undefined
}

/** If codes still wait for the catalogue, asks whether to go on without them. They must not get into the next customer's cart. */
export async function leave_early_scans(): Promise<boolean> {
  const [asked, codes] = [early.length, early.join(', ')]
  const zh = `商品庫尚未載入，這些條碼未加入購物車：\n${codes}\n是否不計這些商品，繼續？`
  const en = `The catalogue is not loaded yet, so these codes are not in the cart:\n${codes}\nContinue without them?`
  if (codes && !(await agreedAllTheSame(t(zh, en)))) return false
  pos.forget_early_scans(asked)
  return true
}
