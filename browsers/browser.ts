import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, writeFileSync } from 'node:fs'
import { type AddressInfo, connect, createServer } from 'node:net'
import { join } from 'node:path'
import { expect } from '@playwright/test'
import { pause } from '../src/lib/wait.ts'

/** Sends a WebDriver command, and gives its answer's value. */
type Send = (command: string, body?: object) => Promise<unknown>

/** Has the browser answer a page's `confirm()` with OK. */
const wishes = { unhandledPromptBehavior: 'accept' }

async function freePort(): Promise<number> {
  const server = createServer().listen(0)
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  server.close()
  return port
}

/** Tries again for some seconds, since a browser needs a moment to start or to open a page. */
async function patiently<Result>(attempt: () => Promise<Result>): Promise<Result> {
  for (let left = 100; ; left--) {
    try {
      return await attempt()
    } catch (error) {
      if (!left) throw error
      await pause(100)
    }
  }
}

async function webkit(port: number): Promise<Send> {
  const post = async (path: string, body: object) => {
    const answer = await fetch(`http://127.0.0.1:${port}/session${path}`, {
      method: 'POST',
      body: JSON.stringify(body),
    })
    const { value } = (await answer.json()) as { value: { sessionId: string; message: string } }
    if (!answer.ok) throw new Error(value.message)
    return value
  }
  const { sessionId } = await patiently(() => post('', { capabilities: { alwaysMatch: wishes } }))
  return (command, body = {}) => post(`/${sessionId}/${command}`, body)
}

/** What Firefox's own protocol calls the WebDriver commands. */
const names: Record<string, string> = {
  url: 'Navigate',
  'execute/sync': 'ExecuteScript',
  actions: 'PerformActions',
  'window/rect': 'SetWindowRect',
}

async function firefox(port: number): Promise<Send> {
  const socket = await patiently(async () => {
    const socket = connect(port, '127.0.0.1')
    await once(socket, 'connect')
    return socket
  })
  const parts: AsyncIterator<Buffer> = socket[Symbol.asyncIterator]()
  async function read() {
    let message = Buffer.alloc(0)
    let start = 0
    do {
      message = Buffer.concat([message, (await parts.next()).value])
      start = message.indexOf(':') + 1
    } while (!start || message.length < start + Number.parseInt(message.toString(), 10))
    return JSON.parse(message.subarray(start).toString())
  }
  async function ask(name: string, body: object): Promise<unknown> {
    const message = JSON.stringify([0, 1, `WebDriver:${name}`, body])
    socket.write(`${Buffer.byteLength(message)}:${message}`)
    const [, , error, result] = await read()
    if (error) throw new Error(error.message)
    return result.value
  }
  await read()
  await ask('NewSession', wishes)
  return (command, body = {}) => ask(names[command]!, body)
}

/** The middle of an element, or nothing while something covers it. */
function place(selector: string): { x: number; y: number } | undefined {
  const element = document.querySelector(selector)
  element?.scrollIntoView({ block: 'nearest' })
  const { x, y, width, height } = element?.getBoundingClientRect() ?? new DOMRect()
  const middle = { x: Math.round(x + width / 2), y: Math.round(y + height / 2) }
  return element?.contains(document.elementFromPoint(middle.x, middle.y)) ? middle : undefined
}

/** A browser as a person has it before them: one window, a pointer and a keyboard. */
export class Browser {
  readonly quit: () => void
  readonly #send: Send

  constructor(quit: () => void, send: Send) {
    this.quit = quit
    this.#send = send
  }

  static async start(name: string, profile: string): Promise<Browser> {
    const port = await freePort()
    const begin = (command: string, ...options: string[]) => {
      const { pid } = spawn(command, options, { detached: true })
      const quit = () => {
        process.off('exit', quit)
        // With all that it has started: WebKit's driver would leave its browser open.
        process.kill(-pid!)
      }
      process.once('exit', quit)
      return quit
    }
    if (name === 'webkit') return new Browser(begin('WebKitWebDriver', `--port=${port}`), await webkit(port))
    mkdirSync(profile, { recursive: true })
    writeFileSync(join(profile, 'user.js'), `user_pref('marionette.port', ${port});`)
    return new Browser(begin('firefox-esr', '--marionette', '--headless', '--profile', profile), await firefox(port))
  }

  open = (url: string) => this.#send('url', { url })

  /** Makes room for a page of this height. How high the bars above it are depends on the machine, and on the window's width. */
  async resize(width: number, height: number): Promise<void> {
    await this.#send('window/rect', { width, height })
    const left = await this.run(() => innerHeight)
    await this.#send('window/rect', { width, height: 2 * height - left })
  }

  /** Runs a script in the page. Before a page opens, Firefox may show a blank one, where a script can't use `localStorage`. */
  run<Args extends unknown[], Result>(script: (...args: Args) => Result, ...args: Args): Promise<Result> {
    const body = { script: `return (${script})(...arguments)`, args }
    return patiently(() => this.#send('execute/sync', body) as Promise<Result>)
  }

  /** Reloads as F5 does. After WebDriver's own reload, Firefox wouldn't put the old values back into the fields. */
  async reload(): Promise<void> {
    await this.run(() => {
      document.title = 'old'
      location.reload()
    })
    await patiently(async () => {
      if (await this.run(() => document.title === 'old')) throw new Error('The page is not loaded anew')
    })
  }

  /** Taps the middle of an element. The pointer may slip by some pixels before it is let go. */
  async tap(selector: string, slip = 0): Promise<void> {
    await expect.poll(() => this.run(place, selector), selector).toBeTruthy()
    // As long as a person needs. The screen takes no taps on what has just moved.
    await pause(500)
    const actions = [
      { type: 'pointerMove', ...(await this.run(place, selector)) },
      { type: 'pointerDown', button: 0 },
      ...Array.from({ length: slip }, () => ({ type: 'pointerMove', origin: 'pointer', x: 1, y: 0 })),
      { type: 'pointerUp', button: 0 },
    ]
    await this.#send('actions', { actions: [{ type: 'pointer', id: 'finger', actions }] })
  }

  /** Types as fast as a barcode reader. */
  async type(text: string): Promise<void> {
    const actions = [...text].flatMap((value) => ['keyDown', 'keyUp'].map((type) => ({ type, value })))
    await this.#send('actions', { actions: [{ type: 'key', id: 'keys', actions }] })
  }
}
