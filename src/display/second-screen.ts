/** Not every web view has the presentation interface. */
declare const PresentationRequest:
  | (new (
      pages: string[],
    ) => { getAvailability(): Promise<EventTarget & { value: boolean }> })
  | undefined

/** Notes when a screen for the customer display comes or goes. */
export async function watch_second_screen(): Promise<void> {
  if (typeof PresentationRequest === 'undefined') return
  const availability = await new PresentationRequest(['index_c.html']).getAvailability()
  availability.addEventListener('change', () =>
    console.info(availability.value ? 'External display is available.' : 'External display not available.'),
  )
}
