import type { Printer } from '../printer.ts'
import { olderStar } from './older-plugin.ts'

/** Opens the drawer through the app's earlier plug-in, which not every app has. Nobody waits for its answer. */
export const olderStarDriver: Printer = {
  health: () => null,
  async print(jobs) {
    Promise.resolve(olderStar()?.openCashDrawer(null, 'StarPRNT')).catch(() => {})
    return jobs.map(() => null)
  },
}
