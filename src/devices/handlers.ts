import type { Row } from '../pos.ts'
import { bluetoothRows } from './bluetooth/setup.ts'
import { desktopRows } from './desktop.ts'
import { ecoRows } from './eco.ts'
import { labelsRows } from './labels.ts'
import { printRows } from './print.ts'
import { setupRows } from './star/setup.ts'
import { sunmiHandlers } from './sunmi/handlers.ts'

export const devicesHandlers: Row[] = [
  ...desktopRows,
  ...ecoRows,
  ...printRows,
  ...labelsRows,
  ...setupRows,
  ...bluetoothRows,
  ...sunmiHandlers,
]
