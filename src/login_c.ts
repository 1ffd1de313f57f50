/*
 * Starts the customer page with the sign-in handlers, keeping its load steps and adding two.
 */
import { customerPage } from './customer/screen.ts'
import { forwardToDisplay, signInRows } from './customer/sign-in.ts'
import { op, start } from './pos.ts'

start({
  ...customerPage,
  handlers: signInRows,
  load: [...customerPage.load, forwardToDisplay, op.watch_network],
  ready: [op.checkConnection],
})
