/** Operations that others call already and that aren't built yet. Each leaves this list when it lands. */
export interface Pending {
  // drawers and stock
}
