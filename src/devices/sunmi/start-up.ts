import { appPlugin } from '../bridge.ts'

/** Loads the code for the devices of a Sunmi terminal. No other till needs it. */
export async function sunmi_dom_ready(): Promise<void> {
  if (!appPlugin('SunmiPrinter')) return
  const { startBuiltIn } = await import('./built-in.ts')
  startBuiltIn()
}
