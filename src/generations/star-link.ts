import { bindOlderStar } from '../devices/star/older-plugin.ts'
import type { StarPlugin } from '../devices/star/plugin.ts'
import { VelaStarprnt } from '../devices/star/printer.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'

let star: StarPlugin | undefined

/** Another till may want the printer while this one is put aside. A receipt is printed to its end first. */
function letGo(): void {
  if (!VelaStarprnt.printing) star?.forceClose({}).catch(() => {})
}

function takeBack(): void {
  if (store.has('btport')) pos.poll_star_printer()
}

/** Reaches the Star printer through the app's earlier plug-in, and holds it only while the screen is in use. */
export function useOlderStar(): void {
  VelaStarprnt.bind = (log) => {
    star = bindOlderStar(log, takeBack)
    return star
  }
  document.addEventListener('pause', letGo)
  document.addEventListener('resume', () => setTimeout(takeBack, 100))
  window.addEventListener('pagehide', letGo)
}
