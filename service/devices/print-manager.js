// @ts-check
// The page library of a simulated print manager: the local shop serves it where an installation has the real one. The build
// doesn't rewrite it, so it has to be plain enough for the oldest browsers.

const printers = { usb: 'XP-80C', label: 'QL-800 標籤' }
/** @type {Record<string, number>} */
const states = { closed: 1, blocked: 2, waiting: 3 }

/** @param {string} path @param {object} [body] */
const ask = async (path, body) => {
  const answer = await fetch(`stand-in/${path}`, body && { method: 'POST', body: JSON.stringify(body) })
  return answer.json()
}

/** @type {Promise<unknown>} */
let printed = Promise.resolve()

/** @type {import('../../src/devices/usb/manager.ts').PrintManager} */
export const manager = {
  auto_reconnect: false,
  websocket_status: 1,

  start() {
    const look = async () => {
      const faults = await ask('faults').catch(() => ({ manager: 'closed' }))
      const status = states[faults.manager] || 0
      if (status !== manager.websocket_status) {
        manager.websocket_status = status
        if (manager.status_changed) manager.status_changed()
      }
    }
    look()
    setInterval(look, 1000)
  },

  getPrinters: async () => Object.values(printers),

  async print({ printer, text, codePage }) {
    const [device] = Object.entries(printers).find(([, name]) => name === printer) || []
    if (!device) return
    // One after the other, and nobody learns whether it came out.
    printed = printed.then(() => ask('paper', { device, text, codePage })).catch(() => {})
  },
}
