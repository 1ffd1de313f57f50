import { lendStarPrinter } from '../devices/star/lend.ts'
import { bindOlderStar } from '../devices/star/older-plugin.ts'
import { VelaStarprnt } from '../devices/star/printer.ts'

/** Reaches the Star printer through the app's earlier plug-in, and holds it only while the screen is in use. */
export function useOlderStar(): void {
  VelaStarprnt.bind = bindOlderStar
  lendStarPrinter()
}
