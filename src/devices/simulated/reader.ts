/** Codes that a person reads with a simulated reader: the page of simulated devices sends them to the sales screen. */
const channel = new BroadcastChannel('simulated-reader')

export const reader = {
  scan: (code: string): void => channel.postMessage(code),
  hear(read: (code: string) => void): void {
    channel.onmessage = ({ data }) => read(data)
  },
}
