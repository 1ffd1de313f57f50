/*
 * Starts the customer page with a catalogue, categories and banners added to its steps. A scanned
 * code passes through `showScanned`, which takes the cover away before the catalogue handles the
 * code.
 */
import { showBanners } from './customer/banners.ts'
import { catalogueRows, handlePosBarcode, showCatalogue } from './customer/catalogue.ts'
import { coverRows, uncover } from './customer/cover.ts'
import { checkStore, merchant } from './customer/merchant.ts'
import { customerPage, showMerchant } from './customer/screen.ts'
import { inBothLanguages } from './customer/view.ts'
import { watch_wedge_reader } from './input/wedge.ts'
import { all } from './lib/page/page.ts'
import { op, start } from './pos.ts'
import { show_category_tree } from './products/categories.ts'

function showCategories(): void {
  const { categories, englishCategories } = merchant()
  show_category_tree(categories, englishCategories)
  // Comes after the tree is drawn, because it goes through the names inside `#tree`.
  for (const name of all('#tree .clang_text')) inBothLanguages(name)
}

function showScanned(code: string): void {
  uncover()
  handlePosBarcode(code)
}

// Lists are extended, not replaced, so the customer page's own steps run too. The banner count is
// chosen at `ready`: 1280 by 800 gives 2, a square or upright window 1.
start({
  ...customerPage,
  operations: { ...customerPage.operations, handlePosBarcode: showScanned },
  handlers: [...customerPage.handlers, ...catalogueRows, ...coverRows],
  load: [...customerPage.load, checkStore, watch_wedge_reader],
  ready: [showMerchant, showCategories, showCatalogue, () => showBanners(innerWidth > innerHeight ? 2 : 1, 10_000)],
  deviceReady: [op.watch_network],
})
