import { settings } from '../../installation.ts'
import { start } from '../../pos.ts'
import { second } from '../earliest/index.ts'
import { leaveForOwnPage } from '../own-page.ts'

/** The second generation, the first that had the cart on the device. */
start({ ...second, load: [leaveForOwnPage(settings.otherPages), ...second.load] })
