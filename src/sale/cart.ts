import { store } from '../lib/store.ts'
import type { Cart } from './types.ts'

/** Changes the cart as it stands at this moment. Nobody keeps a copy of it while waiting for an answer. */
export function changeCart(change: (cart: Cart) => void): void {
  const cart = store.get('show_cart_data')
  change(cart)
  store.set('show_cart_data', cart)
}

/**
 * What a row and its controls are named by: the cart key, of sale lines without its `A-`,
 * so that a plain line is named by its stock id.
 */
export const rowOf = (key: string): string => key.replace(/^A-/, '')

export const keyOf = (row: string): string => (/^(?:A-|B-|d_|ap-|pt\d*-)/.test(row) ? row : `A-${row}`)

/** The cart key of the line that a control is about. It stands on the row, panel or dialog around the control. */
export const lineAround = (control: Element): string => control.closest<HTMLElement>('[data-line]')?.dataset.line ?? ''
