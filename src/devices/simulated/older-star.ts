/*
 * Simulates a Star plug-in that holds one connection and speaks through callbacks and
 * `starPrntData` events on the window, not through return values. `connect` sets `held`; printing
 * and opening the drawer then go through `trouble`, which checks the connection and turns a
 * changed fault into events by comparing it with `said`. Where the behaviour is uncertain,
 * `either` picks one, so a caller can't count on a certain answer.
 */
import type { Fault } from '../../../service/devices/paper.ts'
import { paper } from './paper.ts'
import { either, type SimulatedPlugin } from './plugin.ts'
import { reader } from './reader.ts'
import { cut, kick, ports } from './star.ts'

type Answered = (answer?: unknown) => void

/**
 * Type and data sit on the event itself, so a listener reads `dataType` and `data`, not `detail`.
 */
const happens = (dataType: string, data?: string) =>
  window.dispatchEvent(Object.assign(new Event('starPrntData'), { dataType, data }))

/** The events of a printer that was just connected, which come in any order. */
const greetings = ['printerOnline', 'printerCoverClose', 'cashDrawerClose', 'barcodeReaderConnect']

/** The plug-in that the app had before. It acts only on the printer that it is connected to. */
export const starprnt: SimulatedPlugin = {
  platforms: ['ios', 'android'],
  late: true,
  mute: true,
  create() {
    let held: string | undefined
    let said: Fault | '' = ''

    /** Why the connected printer does nothing. An event reports each change. */
    async function trouble(): Promise<Fault | 'unconnected' | undefined> {
      // The faults are fetched before `held` is read, so a disconnect during the wait still
      // counts.
      const { star } = await paper.faults()
      if (!held) return 'unconnected'
      if (star === 'no-paper' && said !== star) happens('printerPaperEmpty')
      if (said === 'no-paper' && said !== star) happens('printerPaperReady')
      if (star === 'offline' && said !== star) happens('printerOffline')
      if (said === 'offline' && said !== star) happens('printerOnline')
      // Set after the comparisons, so each change is told once: going from 'no-paper' to 'offline'
      // raises `printerPaperReady` and `printerOffline`, and the next call with 'offline' raises
      // nothing.
      said = star || ''
      return star
    }

    return {
      async portDiscovery(interfaces: string, ok: Answered, failed: Answered) {
        const { star } = await paper.faults()
        if (star === 'silent') return
        if (interfaces !== 'All') failed()
        else ok(star === 'offline' ? [] : ports)
      },
      async connect(port: string, emulation: string, withReader: boolean, done: Answered) {
        const { star } = await paper.faults()
        // This says nothing about success, as port, language and fault are checked only
        // afterwards. A page learns from the events whether it is connected.
        if (either(true, false)) done(either(undefined, 'OK'))
        const language =
          port.startsWith('TCP:') && window.nativeBridge?.getPlatform() === 'ios' ? 'StarLine' : 'StarPRNT'
        if (star === 'silent' || emulation !== language || !ports.some(({ portName }) => portName === port)) return
        if (star === 'offline') return either(true, false) && happens('printerOffline')
        held = port
        // Forgets what was told before, so that the call of `trouble` below reports missing paper
        // again, after the greetings.
        said = ''
        // `held` is looked at when a code arrives, so codes scanned after a disconnect raise no
        // event.
        if (withReader) reader.hear((code) => held && happens('barcodeDataReceive', code))
        for (const event of either(greetings, [...greetings].reverse())) happens(event)
        trouble()
      },
      disconnect() {
        if (held && either(true, false)) setTimeout(happens, 0, 'printerOffline')
        held = undefined
      },
      async printRawText(port: null, _emulation: string, job: Record<string, unknown>, ok: Answered, failed: Answered) {
        const why = port ?? (await trouble())
        if (why === 'silent') return
        // The options are strings: only 'true' counts, not the boolean. With both set, the paper
        // is cut before the drawer opens.
        const after = (job.cutReceipt === 'true' ? cut : '') + (job.openCashDrawer === 'true' ? kick : '')
        // A fault such as 'offline' isn't settled here: the job is still sent, and the answer of
        // `paper.print` decides between `failed` and `ok`.
        const fault = why === 'unconnected' ? why : await paper.print('star', `${job.text}${after}`)
        if (fault) failed(either<unknown>(undefined, fault, { message: fault }))
        else ok(either(undefined, 'OK'))
      },
      async openCashDrawer(port: null) {
        // Missing paper doesn't match the pattern, so the drawer still opens then. The caller is
        // told nothing either way.
        if (port === null && !(await trouble())?.match(/silent|offline|unconnected/)) paper.print('star', kick)
      },
    }
  },
}
