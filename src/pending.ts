/** Operations that others call already and that aren't built yet. Each leaves this list when it lands. */
export interface Pending {
  // catalogue
  show_super_option(item_id: string, stock_id: string): void
  show_packack_item(item_id: string): void

  // drawers and stock
}
