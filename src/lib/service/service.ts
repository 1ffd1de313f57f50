import { settings } from '../../installation.ts'
import { dialog } from '../page/dialog.ts'
import { page } from '../page/leaving.ts'
import { t } from '../page/texts.ts'
import { newest } from '../still.ts'
import { type Key, store } from '../store/store.ts'
import { doneStatus, fieldOrder, hasNoStatus, isDone, isPing, patience } from './commands.ts'
import { exchange, exchangeInWorker, parse } from './exchange.ts'

/** The request's fields that hold a stored token. */
const tokens: Record<string, Key> = { txtToken: 'getToken', getToken: 'getToken', myToken: 'myToken' }

export type Fields = Record<string, unknown>

/** All fields of a command's request in their order: its name, the tokens and its own fields. */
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

/** A request ends in one of four ways: `ok`, `refused`, `lost` or `over`. */
export type Reply<Own = Record<string, unknown>> = Partial<Own> & {
  /** The service did what was asked. */
  ok?: boolean
  /** The service didn't do it. Where a command has several refusals, `status` tells them apart. */
  refused?: boolean
  /** No answer came that says how the request ended: nobody knows whether the service did the work. */
  lost?: boolean
  /** There is nothing left to do: the login has ended, a newer request took this one's place, or it was never sent. */
  over?: boolean
  /** What to tell staff if nothing came of it. Missing where they were told already. */
  reason?: string
  status: number
}

export interface Options {
  /** Shown until the answer is there: the title of a preloader, or `true` for the small indicator. */
  busy?: string | true
  /** Staff aren't told here of a lost answer: the caller tells them, or it doesn't matter. */
  quiet?: boolean
  /** The page sends this by itself. If the service can't be reached, a notice says so already, and staff get no box. */
  unasked?: boolean
  /** For answers that the page shows: if the same command is sent again meanwhile, the older request ends as `over`. */
  latest?: boolean
  /** What to tell staff where the service gives no reason. */
  otherwise?: string
  /** Starts a worker that fetches and reads a long answer, where the browser lets one run. */
  worker?: () => Worker
}

/** Requests under way that show the small indicator. It stays until the last of them is answered. */
let indicated = 0
/** The indicator comes a little later than the request: for a quick answer, it would only cost time. */
let indicator: ReturnType<typeof setTimeout> | undefined

function indicate(): void {
  indicator = undefined
  dialog.showIndicator()
}

let sent = 0
/** For each status of a failure, the last request that had been sent when staff were told of it. */
const told = new Map<number, number>()

/** Tells staff that a request failed. One tap may send several that fail in the same way: staff are told once. */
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

/** The bytes of each answer, for features that store one: to write it out as JSON again would block the page. */
export const received = new WeakMap<object, Uint8Array<ArrayBuffer>>()

interface Answer {
  status: number
  message?: string
  msg?: string
}

/**
 * Reads an answer. One that can't be read, or has no status, counts as lost: it may come from a gateway on the way. If it
 * counted as a refusal, the customer would pay again for an order that the service has taken.
 */
function understood(content: unknown, todo: string, own: Fields): Answer | undefined {
  try {
    const told = isPing(todo) && content !== undefined ? { ...(content as object) } : content
    if (!told || typeof told !== 'object') return undefined
    const answer = service.read(told, todo, own) as Answer
    answer.status = Number(answer.status) || (hasNoStatus(todo) ? -1 : 0)
    return answer.status ? answer : undefined
  } catch (error) {
    console.error(`The answer to ${todo} could not be read`, error)
    return undefined
  }
}

/** What to tell staff where the service gives no reason. An answer may be `ok` and still lack what the page has to show. */
function plainReason(ok: boolean, isToShow = false): string | undefined {
  if (isToShow) return t('未能讀取資料，請再試一次。', 'This could not be loaded. Please try again.')
  return ok ? undefined : t('服務拒絕了這項操作', 'The service refused this')
}

export const service = {
  /** Called when the service no longer knows this login: most often, the account has signed in on another device. */
  replaced: (): void => {},

  /** Called once a command is done, or may be done because its answer is lost. */
  done: (_todo: string): void => {},

  /** Called after each request, with whether the service could be reached. */
  reached: (_isThere: boolean): void => {},

  /**
   * Answers a command in place of the service: while staff sell without it, or on an older sales screen, whose service knows other
   * commands. Undefined: the command is sent.
   */
  onDevice: (_todo: string, _own: Fields): object | undefined | Promise<object> => undefined,

  /** Where a command goes, how its request is written, and what an answer says: an older sales screen has its own. */
  address: (_todo: string, _own: Fields): string => settings.apiurl,
  request,
  read: (answer: object, _todo: string, _own: Fields): object => answer,

  /** Sends a command. It never rejects: see `Reply`. */
  async post<Own = Record<string, unknown>>(
    todo: string,
    own: Fields = {},
    options: Options = {},
  ): Promise<Reply<Own>> {
    const { busy, quiet, unasked, latest, otherwise, worker } = options
    const isNewest = latest ? newest(todo) : () => true
    const known = service.onDevice(todo, own)
    const over = { status: 0, over: true } as Reply<Own>
    if (known) {
      const answer = (await known) as Partial<Reply<Own>>
      if (!isNewest() || answer.over) return over
      // An older sales screen may have sent its service another command instead, whose answer can be lost.
      return { status: doneStatus(todo), ok: !answer.lost, reason: otherwise, ...answer } as Reply<Own>
    }
    const number = ++sent
    if (busy === true && !indicated++) indicator = setTimeout(indicate, 200)
    if (typeof busy === 'string') dialog.showPreloader(busy)

    const late = new AbortController()
    let timer: ReturnType<typeof setTimeout> | undefined
    // Each part of the answer restarts the wait, since a long answer takes its time on a slow line.
    const wait = () => {
      clearTimeout(timer)
      timer = setTimeout(() => late.abort(), patience(todo))
    }
    wait()
    const form = encode(service.request(todo, own))
    const address = service.address(todo, own)
    const { status, bytes, content } =
      worker && 'Worker' in globalThis
        ? await exchangeInWorker(worker, address, form, wait, late.signal)
        : await exchange(address, form, parse, wait, late.signal)
    const answer = understood(content, todo, own)
    if (answer && bytes) received.set(answer, bytes)
    clearTimeout(timer)
    if (busy === true && !--indicated) {
      if (indicator) clearTimeout(indicator)
      else dialog.hideIndicator()
    }
    if (typeof busy === 'string') dialog.hidePreloader()
    if (!page.leaving) service.reached(status > 0)

    if (!answer || isDone(todo, answer.status)) service.done(todo)
    if (!isNewest()) return over
    if (!answer) {
      if (!quiet && !(unasked && !status) && !page.leaving) failed(status, number)
      const reason = quiet ? t('服務沒有回應', 'The service did not answer') : undefined
      return { status: 0, lost: true, reason } as Reply<Own>
    }
    if (answer.status === 100) {
      service.replaced()
      return over
    }
    const ok = isDone(todo, answer.status)
    const reason = answer.message || answer.msg || otherwise || plainReason(ok, latest)
    return Object.assign(answer, { ok, refused: !ok, reason }) as Reply<Own>
  },
}
