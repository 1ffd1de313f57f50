import { lendStarPrinter } from '../devices/star/lend.ts'
import { bindOlderStar } from '../devices/star/older-plugin.ts'
import { bindStar, type StarLink } from '../devices/star/plugin.ts'
import { VelaStarprnt } from '../devices/star/printer.ts'

/** Feeds the paper and cuts it. */
const cut = '\x1bd\x03'

/** The service's slips have no command to cut the paper. The earlier plug-in cuts by itself, the present one doesn't. */
function bindCutting(log: (line: string) => void): StarLink | undefined {
  const star = bindStar(log)
  return (
    star && { ...star, printRawStarprnt: ({ portName, text }) => star.printRawStarprnt({ portName, text: text + cut }) }
  )
}

/** Reaches the Star printer through whichever plug-in the app has, and holds it only while this page is in use. */
export function usePrinter(): void {
  VelaStarprnt.bind = (log) => bindOlderStar(log) ?? bindCutting(log)
  lendStarPrinter()
}
