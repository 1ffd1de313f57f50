import { settings } from '../../installation.ts'
import { start } from '../../pos.ts'
import { fourth } from '../fourth/index.ts'
import { leaveForOwnPage } from '../own-page.ts'

/** The fourth generation, the first that had discounts and coupons for each sale type. */
start({ ...fourth, load: [leaveForOwnPage(settings.otherPages4), ...fourth.load] })
