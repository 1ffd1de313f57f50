import { settings } from '../../installation.ts'
import { dialog } from '../page/dialog.ts'
import { page } from '../page/leaving.ts'
import { t } from '../page/texts.ts'
import { type Key, store } from '../store/store.ts'
import { doneStatus, fieldOrder, isQuick, patience } from './commands.ts'
import { exchange, exchangeAside, parse } from './exchange.ts'

/** Where the stored tokens travel. */
const tokens: Record<string, Key> = { txtToken: 'getToken', getToken: 'getToken', myToken: 'myToken' }

export type Fields = Record<string, unknown>

/** The whole request of a command: its own fields, its name and the tokens it carries, in its order. */
export function request(todo: string, own: Fields = {}): Fields {
  const fields: Fields = {}
  for (const name of fieldOrder(todo)) {
    if (name === 'todo') fields.todo = todo
    else if (name in tokens) fields[name] = store.get(tokens[name] as 'getToken')
    else if (name !== '…') fields[name] = own[name]
    else for (const rest in own) if (!(rest in fields)) fields[rest] = own[rest]
  }
  return fields
}

/** Form encoding with nested fields: `cart_list[A-1][item_qty]=2`. An empty record leaves no field, a missing value an empty one. */
export function encode(fields: Fields): URLSearchParams {
  const form = new URLSearchParams()
  const add = (name: string, value: unknown): void => {
    if (value === null || typeof value !== 'object') form.append(name, String(value ?? ''))
    else
      for (const [member, inner] of Object.entries(value)) {
        const plain = Array.isArray(value) && (inner === null || typeof inner !== 'object')
        add(`${name}[${plain ? '' : member}]`, inner)
      }
  }
  for (const [name, value] of Object.entries(fields)) add(name, value)
  return form
}

/**
 * A reply's outcome. Status 0: there is nothing to act on, and the user has been told why.
 * `lost`: no answer came, so nobody knows whether the service did the work.
 */
export type Reply<Own = Record<string, unknown>> = Partial<Own> & {
  status: number
  /** The service did what was asked. */
  ok?: boolean
  message?: string
  msg?: string
  lost?: true
}

export interface Options {
  /** Shown until the answer is there: the title of a preloader, or `true` for the small indicator. */
  busy?: string | true
  /** Nobody is told when no answer comes: the caller does it, or it doesn't matter. */
  quiet?: boolean
  /** Nobody asked for this: a notice says already that the service can't be reached. */
  unasked?: boolean
  /** Only the newest request of this command counts: an overtaken reply gives status 0. */
  latest?: boolean
  /** The answer is long: a worker of this kind fetches and reads it, where one may run. */
  aside?: () => Worker
}

const newest = new Map<string, number>()

/** Which requests of `todo` are still the newest when their answer comes. */
function place(todo: string): () => boolean {
  const mine = (newest.get(todo) ?? 0) + 1
  newest.set(todo, mine)
  return () => newest.get(todo) === mine
}

/** Requests under way that show the small indicator. It stays until the last of them is answered. */
let indicated = 0
/** An answer that is there at once needs none: to come and go would hold up what it brings. */
let indicator: ReturnType<typeof setTimeout> | undefined

function indicate(): void {
  indicator = undefined
  dialog.showIndicator()
}

let sent = 0
/** Status to the last request that had been sent when the user was told of it. */
const told = new Map<number, number>()

/** One tap may send several requests that all fail alike: it is told once. */
function failed(status: number, request: number): void {
  if (request <= (told.get(status) ?? 0)) return
  told.set(status, sent)
  dialog.alert(
    status
      ? t(
          `服務未能處理請求，請再試一次。（狀態 ${status}）`,
          `The service could not handle the request. Please try again. (Status ${status})`,
        )
      : t(
          '未能連接服務，請檢查網絡後再試。（狀態 0）',
          'The service cannot be reached. Please check the network and try again. (Status 0)',
        ),
  )
}

/** Answers as they came, for those who keep one: to write a long one out anew would hold up the page. */
export const received = new WeakMap<object, Blob>()

/** An answer that nobody can make sense of is none. */
function understood(content: unknown, todo: string): object | undefined {
  try {
    return content && typeof content === 'object' ? service.read(content, todo) : undefined
  } catch (error) {
    console.error(`The answer to ${todo} could not be read`, error)
    return undefined
  }
}

export const service = {
  /** What happens when this staff login was replaced by one on another device. */
  replaced: (): void => {},

  /** Told after each request whether anybody was there. */
  reached: (_isThere: boolean): void => {},

  /** What the device answers itself while staff sell without the service; nothing where only the service can. */
  onDevice: (_todo: string, _own: Fields): object | undefined => undefined,

  /** Where a command goes, how its request is written, and what an answer says: an earlier screen has its own. */
  address: (_todo: string, _own: Fields): string => settings.apiurl,
  request,
  read: (answer: object, _todo: string): object => answer,

  /** Sends a command. It never rejects: see `Reply`. */
  async post<Own = Record<string, unknown>>(
    todo: string,
    own: Fields = {},
    options: Options = {},
  ): Promise<Reply<Own>> {
    const isNewest = place(todo)
    const known = service.onDevice(todo, own)
    if (known) return { status: doneStatus(todo), ok: true, ...known } as Reply<Own>
    const number = ++sent
    const { busy, quiet, unasked, latest, aside } = options
    if (busy === true && !indicated++) indicator = setTimeout(indicate, 200)
    if (typeof busy === 'string') dialog.showPreloader(busy)

    const late = new AbortController()
    const timer = setTimeout(() => late.abort(), patience(todo))
    const form = encode(service.request(todo, own))
    const address = service.address(todo, own)
    const { status, body, content } =
      aside && 'Worker' in globalThis
        ? await exchangeAside(aside, address, form, late.signal)
        : await exchange(address, form, parse, late.signal, isQuick(todo))
    const reply = understood(content, todo) as Reply<Own> | undefined
    if (reply) {
      if (body) received.set(reply, body)
      reply.status = Number(reply.status) || -1
      if (reply.status === doneStatus(todo)) reply.ok = true
    }
    clearTimeout(timer)
    if (busy === true && !--indicated) {
      if (indicator) clearTimeout(indicator)
      else dialog.hideIndicator()
    }
    if (typeof busy === 'string') dialog.hidePreloader()
    if (!page.leaving) service.reached(status > 0)

    const nothing = { status: 0 } as Reply<Own>
    if (latest && !isNewest()) return nothing
    if (!reply) {
      if (!quiet && !(unasked && !status) && !page.leaving) failed(status, number)
      return { ...nothing, lost: true }
    }
    if (reply.status === 100) {
      service.replaced()
      return nothing
    }
    return reply
  },
}
