import { currentCart, isGift } from '../sale/cart.ts'
import type { Cart } from '../sale/types.ts'
import { items } from './items.ts'

/** Pieces that were tapped and wait for the service's answer, by stock id. */
const asked = new Map<string, number>()

/** How many pieces of each product the customer buys, by stock id. */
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

/** The count on a tile: the pieces in the cart, and whether some still wait for the service. */
export function inCart(id: string): { count: string; waits: boolean } {
  const waiting = asked.get(id) ?? 0
  return { count: String((piecesInCart().get(id) ?? 0) + waiting || ''), waits: waiting > 0 }
}

/** The tiles of a product, found by their ids: to search the whole page takes longer than the rest of a tap. */
export function tilesOf(id: string): HTMLElement[] {
  const offers = [...items.addons.values()].filter((item) => item.id === id)
  const tiles = new Set([id, ...offers.map(({ tile_id }) => tile_id)])
  return [...tiles].flatMap((tile) => document.getElementById(`items${tile}`) ?? [])
}

function showCount(id: string): void {
  const { count, waits } = inCart(id)
  for (const tile of tilesOf(id)) {
    tile.dataset.count = count
    tile.classList.toggle('waits', waits)
  }
}

/** The pieces that the tiles show now. */
let shown = new Map<string, number>()

export function showInCart(): void {
  const before = shown
  shown = piecesInCart()
  for (const id of new Set([...before.keys(), ...shown.keys()])) if (before.get(id) !== shown.get(id)) showCount(id)
}

/** Counts tapped pieces on the tile immediately. Once the service has answered, call the function that this gives. */
export function tapped(id: string, pieces: number): () => void {
  const change = (by: number) => {
    const left = (asked.get(id) ?? 0) + by
    if (left > 0) asked.set(id, left)
    else asked.delete(id)
    showCount(id)
  }
  change(pieces)
  return () => change(-pieces)
}
