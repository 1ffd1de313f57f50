import { pages } from '../lib/page/leaving.ts'
import { screen, store } from '../lib/store/store.ts'

/** Not every web view has the presentation interface. */
declare const PresentationRequest:
  | (new (
      pages: string[],
    ) => { getAvailability(): Promise<EventTarget & { value: boolean }>; start(): Promise<unknown> })
  | undefined

/** The address names the sales screen that opens the display: the display reads the shop's name from that screen's storage. */
const page = () => `${pages.display}.html${screen.mark && `?beside=${screen.mark}`}`

/** Logs when a screen for the customer display comes or goes. */
export async function watch_second_screen(): Promise<void> {
  if (typeof PresentationRequest === 'undefined') return
  const availability = await new PresentationRequest([page()]).getAvailability()
  availability.addEventListener('change', () =>
    console.info(availability.value ? 'External display is available.' : 'External display not available.'),
  )
}

/** Shows the customer display on the device's second screen, if there is one. */
export function openSecondScreen(): void {
  if (typeof PresentationRequest === 'undefined') return
  // Without a second screen, or without permission to use it, staff pair another device.
  new PresentationRequest([page()]).start().catch(console.info)
}

/** On a computer, the second screen is the staff's own. */
export function show_display_on_second_screen(): void {
  if (store.get('setdev') !== 'browser') openSecondScreen()
}
