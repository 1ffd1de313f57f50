const channel = new BroadcastChannel('simulated-reader')

/** A simulated barcode reader. Codes are scanned on the page of simulated devices, and reach the sales screen. */
export const reader = {
  scan: (code: string): void => channel.postMessage(code),
  hear(read: (code: string) => void): void {
    channel.onmessage = ({ data }) => read(data)
  },
}

/** Types a code as a reader does that is connected as a keyboard. */
export function typeCode(code: string): void {
  for (const key of [...code, 'Enter']) {
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  }
}
