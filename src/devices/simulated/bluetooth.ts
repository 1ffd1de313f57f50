import { paper } from './paper.ts'
import { either, type SimulatedPlugin } from './plugin.ts'

type Answered = (answer: unknown) => void

/** The plug-in knows its printer even after a page is loaded anew: it keeps it in `window.name`, which no page changes. */
const held = 'Bluetooth: '
const devices = ['QL-58 標籤', '66:22:A1:0B:5C:01', 'printer', 'MTP-II', '66:22:A1:0B:5C:02', 'printer']

/** Sets a printer up. Simple ones can't be set up: they refuse that, or don't answer, but print all the same. */
const prepare = (ok: Answered, failed: Answered, what: string) =>
  either(
    () => ok(what),
    () => failed('Not supported'),
    () => {},
  )()

export const BTPrinter: SimulatedPlugin = {
  platforms: ['ios', 'android'],
  late: true,
  mute: true,
  create: () => ({
    list: (ok: Answered) => ok(devices),
    async connect(ok: Answered, failed: Answered, name: string) {
      const { bluetooth } = await paper.faults()
      if (bluetooth === 'silent') return
      if (bluetooth === 'offline' || !devices.includes(name)) return failed('Unable to connect')
      window.name = held + name
      ok(name)
    },
    setEncoding: prepare,
    printPOSCommand: prepare,
    async printText(ok: Answered, failed: Answered, text: string) {
      if (!window.name.startsWith(held)) return failed('No printer is connected')
      const fault = await paper.print('bluetooth', text)
      if (fault) failed(fault)
      else ok('printed')
    },
  }),
}
