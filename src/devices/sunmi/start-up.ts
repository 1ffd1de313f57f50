import { plugin } from './plugins.ts'

/** The app of a Sunmi terminal reaches the devices built into it. No other till loads what they need. */
export async function sunmi_dom_ready(): Promise<void> {
  if (!plugin('SunmiPrinter')) return
  const { startBuiltIn } = await import('./built-in.ts')
  startBuiltIn()
}
