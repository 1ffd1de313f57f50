import { settings } from '../../installation.ts'
import { supplied } from '../../lib/supplied.ts'
import type { CodePage } from '../code-page.ts'

interface ManagerJob {
  /** One of the installed printers. */
  printer: string
  /** The text with its printer commands. The print manager only converts it to the code page. */
  text: string
  codePage: CodePage | undefined
}

/** The page library of the print manager, a program on the shop's computer that prints on the printers installed there. */
export interface PrintManager {
  auto_reconnect: boolean
  /** 0 open, 1 closed, 2 this page is blocked, 3 the program waits for its user to allow this page. */
  websocket_status: number
  status_changed?: () => void
  start(): void
  getPrinters(): Promise<string[]>
  /** Done once the program has the job. Whether it prints isn't known. */
  print(job: ManagerJob): Promise<unknown>
}

export async function loadManager(): Promise<PrintManager | undefined> {
  if (!settings.print_manager) return undefined
  try {
    return await supplied(settings.print_manager, 'manager')
  } catch (error) {
    console.error('No print manager:', error)
    return undefined
  }
}
