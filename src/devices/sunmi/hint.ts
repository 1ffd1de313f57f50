import { el } from '../../lib/page/page.ts'

const box = () => el('sunmi_print_hint')
let leaving: ReturnType<typeof setTimeout> | undefined

/** Tells staff which receipt prints, and when to tear it off. */
export function showHint(text: string): void {
  clearTimeout(leaving)
  box().textContent = text
  box().classList.remove('leaving')
  box().hidden = false
}

/** The last receipt is out: the hint may go. */
export function onSunmiPrintQueueDone(): void {
  clearTimeout(leaving)
  leaving = setTimeout(() => {
    box().classList.add('leaving')
    leaving = setTimeout(() => {
      box().hidden = true
    }, 300)
  }, 3000)
}
