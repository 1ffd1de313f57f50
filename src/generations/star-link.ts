import { lendStarPrinter } from '../devices/star/lend.ts'
import { bindOlderStar } from '../devices/star/older-plugin.ts'
import { VelaStarprnt } from '../devices/star/printer.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'

/** Reaches the Star printer through the app's earlier plug-in, and holds it only while the screen is in use. */
export function useOlderStar(): void {
  const changed = () => store.has('btport') && pos.poll_star_printer()
  VelaStarprnt.bind = (log) => bindOlderStar(log, changed)
  lendStarPrinter()
}
