import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, writeFileSync } from 'node:fs'
import { type AddressInfo, connect, createServer } from 'node:net'
import { join } from 'node:path'
import { chromium, expect } from '@playwright/test'
import { chromium83 } from '../scripts/chromium.js'
import { pause } from '../src/lib/wait.ts'

/** What Playwright's own page can do even in Chromium 83. */
interface Page {
  goto(url: string): Promise<unknown>
  evaluate(script: string): Promise<unknown>
  setViewportSize(size: { width: number; height: number }): Promise<unknown>
  mouse: { move(x: number, y: number): Promise<unknown>; down(): Promise<unknown>; up(): Promise<unknown> }
  keyboard: { type(text: string): Promise<unknown> }
}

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

/** Sends a WebDriver command, and gives its answer's value. */
type Send = (command: string, body: object) => Promise<unknown>

/** The page of a browser that listens to WebDriver. */
function driven(send: Send): Page {
  const act = (type: string, ...actions: object[]) => send('actions', { actions: [{ type, id: type, actions }] })
  return {
    goto: (url) => send('url', { url }),
    evaluate: (script) => send('execute/sync', { script: `return ${script}`, args: [] }),
    setViewportSize: (size) => send('window/rect', size),
    mouse: {
      move: (x, y) => act('pointer', { type: 'pointerMove', x, y }),
      down: () => act('pointer', { type: 'pointerDown', button: 0 }),
      up: () => act('pointer', { type: 'pointerUp', button: 0 }),
    },
    keyboard: {
      type(text) {
        const keys = [...text.replaceAll('\n', '\uE007')]
        return act('key', ...keys.flatMap((value) => ['keyDown', 'keyUp'].map((type) => ({ type, value }))))
      },
    },
  }
}

async function webkit(port: number): Promise<Page> {
  const post = async (path: string, body: object) => {
    const answer = await fetch(`http://127.0.0.1:${port}/session${path}`, {
      method: 'POST',
      body: JSON.stringify(body),
    })
    const { value } = (await answer.json()) as { value: { sessionId: string; message: string } }
    if (!answer.ok) throw new Error(value.message)
    return value
  }
  const { sessionId } = await patiently(() => post('', { capabilities: {} }))
  return driven((command, body) => post(`/${sessionId}/${command}`, body))
}

/** What Firefox's own protocol calls the WebDriver commands. */
const names: Record<string, string> = {
  url: 'Navigate',
  'execute/sync': 'ExecuteScript',
  actions: 'PerformActions',
  'window/rect': 'SetWindowRect',
}

async function firefox(port: number): Promise<Page> {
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
  await ask('NewSession', {})
  return driven((command, body) => ask(names[command]!, body))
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
  readonly quit: () => unknown
  readonly #page: Page

  constructor(quit: () => unknown, page: Page) {
    this.quit = quit
    this.#page = page
  }

  static async start(name: string, profile: string): Promise<Browser> {
    if (name === 'chromium-83') {
      const browser = await chromium.launch({ executablePath: chromium83 })
      return new Browser(() => browser.close(), await browser.newPage())
    }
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

  open = (url: string) => this.#page.goto(url)

  /** Makes room for a page of this height. How high the bars above it are depends on the machine, and on the window's width. */
  async resize(width: number, height: number): Promise<void> {
    await this.#page.setViewportSize({ width, height })
    const left = await this.run(() => innerHeight)
    await this.#page.setViewportSize({ width, height: 2 * height - left })
  }

  /** Runs a script in the page. Before a page opens, Firefox may show a blank one, where a script can't use `localStorage`. */
  run<Args extends unknown[], Result>(script: (...args: Args) => Result, ...args: Args): Promise<Result> {
    const call = `(${script})(...${JSON.stringify(args)})`
    return patiently(() => this.#page.evaluate(call) as Promise<Result>)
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
    const { x, y } = (await this.run(place, selector))!
    await this.#page.mouse.move(x, y)
    await this.#page.mouse.down()
    for (let moved = 1; moved <= slip; moved++) await this.#page.mouse.move(x + moved, y)
    await this.#page.mouse.up()
  }

  /** Types as fast as a barcode reader. */
  type = (text: string) => this.#page.keyboard.type(text)
}
