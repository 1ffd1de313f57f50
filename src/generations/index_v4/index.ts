import { enterApp } from '../../devices/bridge.ts'
import { start } from '../../pos.ts'
import { fourth } from '../fourth/index.ts'

await enterApp()

/** The fourth generation, the first that had discounts and coupons for each sale type. */
start(fourth)
