import { fullDay, fullTime } from '../lib/dates.ts'
import { el, setText } from '../lib/page.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'

/** When this page was built, for those who help by telephone. */
export function show_version(): void {
  const built = new Date(document.lastModified)
  setText('#app_version', `Ver:10-${fullDay(built, '.')} ${fullTime(built)}`)
}

/** Printers go to sleep and out of reach without a word; whoever uses one wants to know before the next sale. */
export function watch_printer(): void {
  setInterval(() => {
    if (store.get('vela_star_last_port') || store.get('btport')) pos.poll_star_printer()
  }, 10_000)
}

export function show_staff(): void {
  setText('.staffemail', store.get('my_email'))
}

export function mark_held_carts(): void {
  const held = store.get('savecartlist').length
  el('savecart_btn').classList.toggle('success_badge', held > 0)
  el('savecart_btn').dataset.count = String(held || '')
}
