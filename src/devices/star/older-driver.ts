import { appPlugin } from '../bridge.ts'
import type { Printer } from '../printer.ts'

/** Opens the drawer through the app's earlier plug-in, which not every app has. It never tells whether that worked. */
export const olderStarDriver: Printer = {
  health: () => null,
  async print(jobs) {
    appPlugin('starprnt')?.openCashDrawer(null, 'StarPRNT')
    return jobs.map(() => null)
  },
}
