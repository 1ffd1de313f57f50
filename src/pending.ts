/** Operations that others call already and that aren't built yet. Each leaves this list when it lands. */
export interface Pending {
  // catalogue
  show_packack_item(item_id: string): void

  // drawers and stock
}
