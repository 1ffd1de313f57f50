/** Operations that others call already and that aren't built yet. Each leaves this list when it lands. */
export interface Pending {
  // catalogue
  searchproduct(text: string): void
  handlePosBarcode(code: string): void
  cleancart(type?: number): void
  /** Draws the chips of the saved search words. */
  show_keywords(): void
  add_db(name: string, data: string): void
  get_db(name: string): void
  show_super_option(item_id: string, stock_id: string): void
  show_packack_item(item_id: string): void
  show_wholesale_price(item_id: string, stock_id: string): void
  /** Puts the stored price list back into its field, and says so unless it is the shop's. */
  restore_price_list(): void
  /** Draws the tree of the catalogue's categories in the language of the screen. */
  show_category_tree(): void

  // drawers and stock
  remove_return_product(type?: 0 | 1): void

  // checkout
  show_voucher_list(list: unknown[]): void
}
