import { noteMove } from '../lib/page/moved.ts'
import { el, setText } from '../lib/page/page.ts'
import { sure } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { pos } from '../pos.ts'
import { inCart } from './in-cart.ts'
import { hasCatalogue } from './items.ts'
import { foundBy, showFound } from './results.ts'

/** Products that were scanned before there was a catalogue. */
let early: string[] = []

function hold(codes: string[]): void {
  early = codes
  setText('#early_scans', codes.join(', '))
}

/** What was scanned while the sale before was still being parked. */
let next: string[] | undefined

/** Goods that lie with the others, though nobody saw that their codes leave a choice, or aren't known. */
function askToCheck(codes: string): void {
  const [zh, en] = ['請核對這些條碼是否已加入購物車：', 'Please check that these codes are in the cart: ']
  toast.warning(t(zh, en) + codes, 10_000)
}

/** The code that was scanned last, if it sold nothing, and how many pieces the cart had of what it found. */
let unsold: { code: string; pieces?: string } | undefined
const piecesOf = (code: string) =>
  foundBy(code)
    ?.map((id) => inCart(id).count)
    .join()

/** Sells a product. Staff who scan on without a look at the screen are told of the code before. */
function sellNext(code: string): void {
  const passed = unsold && unsold.code !== code && piecesOf(unsold.code) === unsold.pieces ? unsold.code : ''
  pos.searchproduct(code)
  const found = foundBy(code)
  unsold = found && found.length !== 1 ? { code, pieces: piecesOf(code) } : undefined
  if (passed) askToCheck(passed)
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
    // The other hand may be tapping products, and these are others now.
    if (products.firstChild !== first) noteMove('.tiles')
    return
  }
  hold([...early, code])
  showFound('main', code)
}

/** Sells what a scanned code stands for. */
export function sell_scanned(code: string): void {
  sell(code)
  const field = el('search_input')
  if (document.activeElement !== field) return
  // Whoever types on there looks for something else, and the code would be a part of it.
  if (foundBy(code)?.length === 1) field.value = ''
  else field.select()
}

/** The catalogue is there. If none came, the codes wait for the next attempt, and staff are shown how to make it. */
export function sell_early_scans(): void {
  if (!hasCatalogue()) {
    showFound('main', early.at(-1) ?? '')
    return
  }
  const codes = early
  hold([])
  const left = codes.filter((code) => !pos.searchproduct(code))
  // What the last one finds stays in sight. Of the others nobody saw that they leave a choice, or aren't known.
  const unseen = left.filter((code) => code !== codes.at(-1)).join(', ')
  if (unseen) askToCheck(unseen)
}

/** A reader gets through to a covered page. What it reads while a cart is parked is for the customer after that one. */
export async function scan_for_next(park: () => Promise<void>): Promise<void> {
  next = []
  await park().finally(() => {
    const codes = next!
    next = undefined
    if (!codes.length) return
    hold([...early, ...codes])
    sell_early_scans()
  })
}

/** Whoever clears the cart is done with these too. */
export function forget_early_scans(): void {
  hold([])
  unsold = undefined
}

/** Nobody may leave with goods that the next customer would find in the cart. Whether the sale goes on without them. */
export function leave_early_scans(): boolean {
  const codes = early.join(', ')
  const zh = `商品庫尚未載入，這些條碼未加入購物車：\n${codes}\n是否不計這些商品，繼續？`
  const en = `The catalogue is not loaded yet, so these codes are not in the cart:\n${codes}\nContinue without them?`
  if (codes && !sure(zh, en)) return false
  pos.forget_early_scans()
  return true
}
