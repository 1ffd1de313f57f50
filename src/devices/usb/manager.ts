import { settings } from '../../installation.ts'
import type { CodePage } from '../code-page.ts'

interface ManagerJob {
  /** One of the installed printers. */
  printer: string
  /** Commands and all. The print manager writes it in the code page and changes nothing else. */
  text: string
  codePage: CodePage | undefined
}

/** The print manager's page library. The print manager is a program on the shop's computer; it prints on the printers installed there. */
export interface PrintManager {
  auto_reconnect: boolean
  /** 0 open, 1 closed, 2 this page is blocked, 3 the program waits for its user to allow this page. */
  websocket_status: number
  /** Called at every change of the status. */
  status_changed?: () => void
  start(): void
  getPrinters(): Promise<string[]>
  /** Done once the program has the job. What becomes of it on the printer stays there. */
  print(job: ManagerJob): Promise<unknown>
}

/** The page library lies beside the pages where an installation has it. */
export async function loadManager(): Promise<PrintManager | undefined> {
  try {
    const address = new URL(settings.print_manager, document.baseURI).href
    return (await import(/* @vite-ignore */ address)).manager
  } catch {
    return undefined
  }
}
