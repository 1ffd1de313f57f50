// `realtime_client` in installation.json names a copy of this file in `public/`. `library` is the page library of the realtime
// service, to be imported here. It calls `onClosed` after each connection, also after one that failed, and stays subscribed.

export const client = {
  async connect(link) {
    // Each connection needs a new password, so the library must not connect again by itself.
    const otp = await link.password()
    if (otp === undefined) return
    link.onConnecting()
    let refused = false
    const onFailed = (error) => {
      // With 408 nothing came in time.
      refused = Number(error.code) !== 408
      link.onFailed(error)
    }
    const onClosed = () => {
      if (refused) return
      link.onConnecting()
      setTimeout(client.connect, 2000, link)
    }
    const { host, key, onConnected } = link
    library.connect({ host, key, otp, onConnected, onFailed, onClosed })
  },
  subscribe: (channel, onMessage) => library.subscribe(channel, ({ content }) => onMessage(content)),
  publish: (channel, content) => new Promise((done, refused) => library.publish(channel, content, done, refused)),
}
