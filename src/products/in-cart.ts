import { currentCart, isGift } from '../sale/cart.ts'
import type { Cart } from '../sale/types.ts'
import { items } from './items.ts'

/** Pieces that were tapped while the service still says what they cost, by stock id. */
const asked = new Map<string, number>()

/** What the customer buys of each product, by stock id. */
function piecesOf(cart: Cart): Map<string, number> {
  const pieces = new Map<string, number>()
  for (const line of Object.values(cart)) {
    const id = String(line.stock_id)
    if (!isGift(line) && line.item_qty > 0) pieces.set(id, (pieces.get(id) ?? 0) + line.item_qty)
  }
  return pieces
}

let last: { cart: Cart; pieces: Map<string, number> } | undefined

function piecesInCart(): Map<string, number> {
  const cart = currentCart()
  if (last?.cart !== cart) last = { cart, pieces: piecesOf(cart) }
  return last.pieces
}

/** What a tile says about the cart: how many pieces are in it, and whether some of them still wait for the service. */
export function inCart(id: string): { count: string; waits: boolean } {
  const waiting = asked.get(id) ?? 0
  return { count: String((piecesInCart().get(id) ?? 0) + waiting || ''), waits: waiting > 0 }
}

/** The tiles of a product on the page. To look for them all over it takes longer than all else that a tap does. */
export function tilesOf(id: string): HTMLElement[] {
  const offers = [...items.addons.values()].filter((item) => item.id === id)
  const tiles = new Set([id, ...offers.map(({ tile_id }) => tile_id)])
  return [...tiles].flatMap((tile) => document.getElementById(`items${tile}`) ?? [])
}

/** Brings the tiles of a product in line with the cart. */
function tell(id: string): void {
  const { count, waits } = inCart(id)
  for (const tile of tilesOf(id)) {
    tile.dataset.count = count
    tile.classList.toggle('waits', waits)
  }
}

/** The pieces that the tiles were told of last. */
let told = new Map<string, number>()

/** Brings the tiles in line with another cart. */
export function showInCart(): void {
  const before = told
  told = piecesInCart()
  for (const id of new Set([...before.keys(), ...told.keys()])) if (before.get(id) !== told.get(id)) tell(id)
}

/** Shows at once what was tapped, however long the service takes. To be told when it has answered. */
export function tapped(id: string, pieces: number): () => void {
  const change = (by: number) => {
    const left = (asked.get(id) ?? 0) + by
    if (left > 0) asked.set(id, left)
    else asked.delete(id)
    tell(id)
  }
  change(pieces)
  return () => change(-pieces)
}
