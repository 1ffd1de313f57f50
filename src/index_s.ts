import { show_banners } from './customer/banners.ts'
import { catalogueRows, handlePosBarcode, show_catalogue } from './customer/catalogue.ts'
import { coverRows } from './customer/cover.ts'
import { check_store, merchant } from './customer/merchant.ts'
import { display, show_merchant } from './customer/screen.ts'
import { enterApp } from './devices/bridge.ts'
import { op, start } from './pos.ts'
import { show_category_tree } from './products/categories.ts'
import { watch_wedge_reader } from './products/wedge.ts'

await enterApp()
start({
  ...display,
  operations: { ...display.operations, handlePosBarcode },
  handlers: [...display.handlers, ...catalogueRows, ...coverRows],
  load: [...display.load, check_store, watch_wedge_reader],
  ready: [
    show_merchant,
    () => show_category_tree(merchant().categories, []),
    show_catalogue,
    () => show_banners(innerWidth > innerHeight ? 2 : 1, 10_000),
  ],
  deviceReady: [op.watch_network],
})
