import { store } from '../../lib/store/store.ts'
import { pos } from '../../pos.ts'
import { VelaStarprnt } from './printer.ts'

const lend = () => VelaStarprnt.lend()

const takeBack = () => store.has('btport') && pos.poll_star_printer()

/** Holds the Star printer only while this page is in use: another till may want it while the app is in the background. */
export function lendStarPrinter(): void {
  document.addEventListener('pause', lend)
  document.addEventListener('resume', () => setTimeout(takeBack, 100))
  window.addEventListener('pagehide', lend)
}
