/*
 * Starts the customer's page beside the till: `link` gets its reactions first, and the browser
 * controls go before the other `ready` steps.
 */
import { besideTill } from './customer/beside-till.ts'
import { link } from './customer/link.ts'
import { reactions } from './customer/reactions.ts'
import { removeBrowserControlsInApp } from './customer/screen.ts'
import { start } from './pos.ts'

link.reactions = reactions
start({ ...besideTill, ready: [removeBrowserControlsInApp, ...besideTill.ready] })
