type Answered = (answer: unknown) => void

/** The app's part for Bluetooth printers: each call has its two callbacks first. It prints on the printer that it was connected to. */
export interface BluetoothPlugin {
  /** One flat list with three entries for each device: its name, its address and its kind. */
  list(ok: Answered, failed: Answered): void
  connect(ok: Answered, failed: Answered, name: string): void
  setEncoding(ok: Answered, failed: Answered, encoding: string): void
  /** A command as hexadecimal digits. */
  printPOSCommand(ok: Answered, failed: Answered, command: string): void
  printText(ok: Answered, failed: Answered, text: string): void
}

export const bluetooth = (): BluetoothPlugin | undefined =>
  window.nativeBridge?.plugins.BTPrinter as BluetoothPlugin | undefined
