const channel = new BroadcastChannel('simulated-reader')

/** A reader in the hands of whoever looks at the page of simulated devices. It has one device to report to. */
export const reader = {
  scan: (code: string): void => channel.postMessage(code),
  hear(read: (code: string) => void): void {
    channel.onmessage = ({ data }) => read(data)
  },
}

/** How a reader tells its code that is connected as a keyboard. */
export function typeCode(code: string): void {
  for (const key of [...code, 'Enter']) {
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  }
}
