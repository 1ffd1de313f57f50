import { paper } from './paper.ts'
import type { SimulatedPlugin } from './plugin.ts'

type Answered = (answer: unknown) => void

/** The plug-in holds the printer that it was connected to last, also for the next page. */
const held = 'simulated Bluetooth printer'
const devices = ['QL-58 標籤', '66:22:A1:0B:5C:01', 'printer', 'MTP-II', '66:22:A1:0B:5C:02', 'printer']

export const BTPrinter: SimulatedPlugin = {
  platforms: ['ios', 'android'],
  create: () => ({
    list: (ok: Answered) => ok(devices),
    async connect(ok: Answered, failed: Answered, name: string) {
      const { bluetooth } = await paper.faults()
      if (bluetooth === 'silent') return
      if (bluetooth === 'offline' || !devices.includes(name)) return failed('Unable to connect')
      localStorage.setItem(held, name)
      ok(name)
    },
    setEncoding: (ok: Answered, _failed: Answered, encoding: string) => ok(encoding),
    printPOSCommand: (ok: Answered) => ok('printed'),
    async printText(ok: Answered, failed: Answered, text: string) {
      if (!localStorage.getItem(held)) return failed('No printer is connected')
      const fault = await paper.print('bluetooth', text)
      if (fault) failed(fault)
      else ok('printed')
    },
  }),
}
