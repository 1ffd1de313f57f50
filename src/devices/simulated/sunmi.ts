import { paper } from './paper.ts'
import { either, type SimulatedPlugin } from './plugin.ts'
import { reader, typeCode } from './reader.ts'

const never = new Promise<never>(() => {})
const platforms: SimulatedPlugin['platforms'] = ['android']

/** Waits for the terminal's service, and fails if it is off. A slow one isn't there yet when the page starts. */
async function reach(): Promise<void> {
  const { sunmi } = await paper.faults()
  if (sunmi === 'silent') return never
  if (sunmi === 'offline' || (sunmi === 'slow' && performance.now() < 5000)) {
    throw { message: 'Printer service not available' }
  }
}

/** For a call that some builds of the plug-in answer, and others don't. */
function untold(work: unknown): unknown {
  const answer = Promise.resolve(work)
  answer.catch(() => {})
  return either(answer, undefined)
}

/** What the printer's state can look like: no manual says which code means what. */
const well = [
  { code: 1, status: 'Normal' },
  { code: '1', status: '正常' },
  { code: 2, status: 'Preparing' },
  { code: 0, status: '' },
]
const empty = [
  { code: 4, status: 'Out of paper' },
  { code: '4', status: '缺紙' },
]

/**
 * The built-in printer keeps what it is sent until its buffer is committed. Without paper it still accepts receipts, but
 * loses them: only its state shows that.
 */
function printer() {
  let buffer: string | undefined
  let ranOut = false
  const isEmpty = async () => {
    const { sunmi } = await paper.faults()
    ranOut &&= !!sunmi
    return ranOut || sunmi === 'no-paper'
  }
  const out = async (text: string) => {
    await reach()
    if (!(await isEmpty())) ranOut = !!(await paper.print('sunmi', text))
  }
  const put = (text: string) => {
    if (buffer === undefined) return out(text)
    buffer += text
  }
  /** Sets the look of the next text. This alone prints nothing. */
  const style = (command: string) => {
    if (buffer !== undefined) buffer += command
  }
  let bound = false
  const told = async (answer: object) => {
    if (!bound) throw { message: 'Printer service not bound' }
    await reach()
    return answer
  }
  return {
    async bindService() {
      await reach()
      bound = true
      return { bound }
    },
    getPrinterModel: () => told({ model: 'Simulated terminal' }),
    getPrinterVersion: () => told({ version: '1.0.0' }),
    getDeviceName: () => told({ name: 'Counter 1' }),
    async updatePrinterState() {
      await reach()
      return either(...((await isEmpty()) ? empty : well))
    },
    enterPrinterBuffer({ clean }: { clean: boolean }) {
      buffer = clean ? '' : (buffer ?? '')
    },
    exitPrinterBuffer({ commit }: { commit: boolean }) {
      const text = buffer
      buffer = undefined
      return untold(commit && text && out(text))
    },
    sendRAWData: ({ data }: { data: string }) => untold(put(data)),
    printText: ({ text }: { text: string }) => untold(put(text)),
    setFontSize: ({ size }: { size: number }) => style(`\x1d!${size > 40 ? '\x11' : '\x00'}`),
    setBold: ({ enable }: { enable: boolean }) => style(`\x1bE${enable ? '\x01' : '\x00'}`),
    setAlignment: ({ alignment }: { alignment: number }) => style(`\x1ba${String.fromCharCode(alignment)}`),
    setAntiWhitePrintStyle: ({ enable }: { enable: boolean }) => style(`\x1dB${enable ? '\x01' : '\x00'}`),
    lineWrap: ({ lines }: { lines: number }) => untold(put('\n'.repeat(lines))),
    cutPaper: () => untold(put('\x1dV\x00')),
  }
}

export const SunmiPrinter: SimulatedPlugin = {
  platforms,
  late: true,
  create() {
    reader.hear(typeCode)
    return printer()
  },
}

export const SunmiCameraScanner: SimulatedPlugin = {
  platforms,
  late: true,
  create: () => ({
    async scan() {
      await reach()
      const value = window.prompt('Simulated camera: which code is in front of it?', '4891024000017')
      return { scans: value ? [{ type: 'EAN_13', value }] : [] }
    },
  }),
}

export const SunmiNfc: SimulatedPlugin = {
  platforms,
  late: true,
  create: () => ({
    echo: async ({ value }) => ({ value }),
    async discoverNfcCard() {
      await reach()
      return { decId: '2864434397', hexId: 'AABBCCDD', reversedDecId: '3721182122', reversedHexId: 'DDCCBBAA' }
    },
  }),
}

/** The second screen is a second window. */
export const SecondaryScreen: SimulatedPlugin = {
  platforms,
  late: true,
  create() {
    let screen: Window | null = null
    return {
      listDisplays: async () => ({
        count: 2,
        displays: ['Built-in screen', 'Simulated window'].map((name, index) => ({
          index,
          displayId: index,
          name,
          flags: 0,
          isValid: true,
        })),
      }),
      async show({ url }) {
        screen = window.open(url, 'second-screen', 'popup,width=800,height=480')
        return { status: screen ? 'shown' : 'no-secondary-display' }
      },
      close: async () => screen?.close(),
    }
  },
}
