import type { Printer } from '../printer.ts'

/** The app's earlier plug-in for Star printers. Not every app has it, and nobody waits for its answer. */
interface OlderStar {
  openCashDrawer(port: null, emulation: 'StarPRNT'): unknown
}

/** Opens the drawer; the receipts go through the newer plug-in. */
export const olderStarDriver: Printer = {
  health: () => null,
  async print(jobs) {
    const plugin = window.nativeBridge?.plugins.starprnt as OlderStar | undefined
    Promise.resolve(plugin?.openCashDrawer(null, 'StarPRNT')).catch(() => {})
    return jobs.map(() => null)
  },
}
