// Builds the pages and serves the shop: npm start [-- [--fresh] [--products 5000]]
import { rmSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { build, preview } from 'vite'

const { values } = parseArgs({ options: { fresh: { type: 'boolean' }, products: { type: 'string' } } })

process.env.SHOP_FILE ??= '.shop/shop.json'
if (values.products) process.env.SHOP_PRODUCTS = values.products
// Comes after the default is set, so that it removes the very file that the shop will use. A file
// that isn't there is no error.
if (values.fresh) rmSync(process.env.SHOP_FILE, { force: true })

await build({ logLevel: 'warn' })
/**
 * With `strictPort` a port in use stops the start instead of moving the shop elsewhere.
 */
const server = await preview({
  preview: { port: Number(process.env.PORT ?? 5173), strictPort: true, host: '127.0.0.1' },
})
server.printUrls()
