export { download_product, download_product_reply } from './download.ts'
