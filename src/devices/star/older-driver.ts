import { appPlugin } from '../bridge.ts'
import type { Printer } from '../printer.ts'

/** Opens the drawer through the app's earlier plug-in, which not every app has. Nobody waits for its answer. */
export const olderStarDriver: Printer = {
  health: () => null,
  async print(jobs) {
    Promise.resolve(appPlugin('starprnt')?.openCashDrawer(null, 'StarPRNT')).catch(() => {})
    return jobs.map(() => null)
  },
}
