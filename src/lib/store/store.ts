import { records, type TextKey, takenForCart, unsettled } from '../../stored.ts'
import { fingerprint } from './fingerprint.ts'

type Records = typeof records
type RecordKey = keyof Records
type ListKey = { [Name in RecordKey]: Records[Name] extends unknown[] ? Name : never }[RecordKey]
export type Key = RecordKey | TextKey
type Unchanging<T> = T extends object ? { readonly [Name in keyof T]: Unchanging<T[Name]> } : T

/** A missing key, a stored null and a stored pair of quotes all mean: nothing there. */
const none = (text: string | null): text is null | '' =>
  text === null || text === '' || text === 'null' || text === '""'

/**
 * Each sales screen begins the names of all it keeps on a device with a mark of its own, so that two generations can be
 * used side by side. The current one has none.
 */
export const screen = { mark: '' }

const named = (key: string): string => screen.mark + key
const isOwn = (name: string): boolean => (screen.mark ? name.startsWith(screen.mark) : !/^\w+:/.test(name))

/** The device has no room left, and nothing more to give up for it. */
export class StoreFull extends Error {}

/** What is drawn or downloaded again soon, and makes room when there is none left. */
const dispensable: Key[] = ['package_items']

function write(storage: Storage, key: string, text: string): void {
  try {
    storage.setItem(named(key), text)
  } catch {
    for (const other of dispensable) if (other !== key) storage.removeItem(named(other))
    try {
      storage.setItem(named(key), text)
    } catch {
      throw new StoreFull(key)
    }
  }
}

/** One of the two key-value stores of the page. Records travel as JSON, everything else as its text. */
function keyValueStore(storage: Storage) {
  /** Records that everybody sees, and that are still to be written. */
  const held = new Set<Key>()
  /** Writes a record that was held. */
  function settle(key: Key): void {
    if (held.delete(key)) put(key as 'show_cart_data', seen.get(key as RecordKey)!.value as Records['show_cart_data'])
  }
  /** Takes a record over like `put`. Whoever holds it writes it with `settle`: a long one takes its time. */
  function hold<K extends RecordKey>(key: K, value: Records[K]): void {
    current.delete(key)
    seen.set(key, { value })
    held.add(key)
  }
  /** Another page has written the record meanwhile. What is held here would undo that. */
  const letGo = (key: Key): unknown => held.delete(key)
  function get<K extends RecordKey>(key: K): Records[K]
  function get(key: TextKey): string
  function get(key: Key): unknown {
    settle(key)
    const text = storage.getItem(named(key))
    if (!(key in records)) return none(text) ? '' : text
    const empty = records[key as RecordKey]
    if (!none(text)) {
      try {
        const value = JSON.parse(text)
        if (typeof value === 'object' && Array.isArray(value) === Array.isArray(empty)) return value
      } catch {
        write(storage, `unreadable_${key}`, text)
      }
    }
    return structuredClone(empty)
  }
  const seen = new Map<RecordKey, { text?: string | null; value: unknown }>()
  /** What was looked at in this turn. Another page writes between turns at most. */
  const current = new Set<Key>()
  /** A record to look at. Reading a long one takes its time, so everybody gets the same; nobody may change it. */
  function see<K extends RecordKey>(key: K): Unchanging<Records[K]> {
    if (!current.has(key) && !held.has(key)) {
      const text = storage.getItem(named(key))
      if (!seen.has(key) || seen.get(key)!.text !== text) seen.set(key, { text, value: get(key) })
      if (!current.size) queueMicrotask(() => current.clear())
      current.add(key)
    }
    return seen.get(key)!.value as Unchanging<Records[K]>
  }
  function set<K extends RecordKey>(key: K, value: Records[K] | undefined): void
  function set(key: TextKey, value: string | number | null | undefined): void
  function set(key: Key, value: unknown): void {
    current.delete(key)
    held.delete(key)
    const text = key in records ? JSON.stringify(value ?? null) : String(value ?? null)
    // To look takes less time than to write.
    if (storage.getItem(named(key)) !== text) write(storage, key, text)
  }
  /** Keeps a record that nobody changes any more: whoever looks at it next needs no reading. */
  function put<K extends RecordKey>(key: K, value: Records[K]): void {
    held.delete(key)
    const text = JSON.stringify(value)
    write(storage, key, text)
    seen.set(key, { text, value })
  }
  /** Adds an entry to a list. A long one isn't written out anew for that. */
  function push<K extends ListKey>(key: K, entry: Records[K][number]): void {
    const before = see(key) as Records[K]
    const others = storage.getItem(named(key))?.trimEnd().slice(0, -1)
    const text = before.length ? `${others},${JSON.stringify(entry)}]` : JSON.stringify([entry])
    write(storage, key, text)
    seen.set(key, { text, value: [...before, entry] })
  }
  return {
    get,
    see,
    set,
    put,
    hold,
    settle,
    letGo,
    push,
    has(key: Key): boolean {
      settle(key)
      return !none(storage.getItem(named(key)))
    },
    remove(key: Key): void {
      current.delete(key)
      held.delete(key)
      storage.removeItem(named(key))
    },
    /** The names of all that this screen keeps, without its mark. */
    names(): string[] {
      for (const key of held) settle(key)
      const own = Object.keys(storage).filter(isOwn)
      return own.map((name) => name.slice(screen.mark.length))
    },
  }
}

/** What outlives the page. */
export const store = keyValueStore(localStorage)
/** What ends with the browser tab. */
export const session = keyValueStore(sessionStorage)

/** Goods and the money taken for them stay together, until staff finish the sale or take the money back. */
export const cartIsPaidInto = (): boolean =>
  takenForCart.some((key) => store.has(key)) ||
  Object.values(store.get('open_charges')).some(
    (charge) => 'sale' in charge && charge.sale && charge.sale === store.get('sale_code'),
  )

const aside = (storeId: string) => `unsettled_${storeId}`

/** Held carts as the last saved state remembers them: they are long, and kept once already. */
export const cartMarks = (carts: readonly unknown[]): string[] => carts.map((cart) => fingerprint(JSON.stringify(cart)))

/** The held carts that the service lacks. Those that it has are there for who parked them, and nobody else sells them too. */
function parkedHereAlone(): Records['savecartlist'] {
  const saved = store.see('terminal_state').savecartlist?.split(' ') ?? []
  const carts = store.get('savecartlist')
  const marks = cartMarks(carts)
  return carts.filter((_, at) => !saved.includes(marks[at]!))
}

function unsettledKeys(): Key[] {
  const keys: Key[] = [...unsettled]
  if (cartIsPaidInto()) keys.push('show_cart_data', 'open_sale', 'change_due', 'sale_code', 'shop_id', 'warehouse_id')
  return keys.filter((key) => store.has(key))
}

/** Empties both stores but for the unsettled sales, which wait for their own merchant's staff, and the given keys. */
export function wipe(keep: readonly TextKey[] = []): void {
  const open = unsettledKeys().map((key) => [key, localStorage.getItem(named(key))])
  const parked = parkedHereAlone()
  if (parked.length) open.push(['savecartlist', JSON.stringify(parked)])
  const place = named(aside(store.get('store_id')))
  for (const name of session.names()) sessionStorage.removeItem(named(name))
  for (const name of store.names()) {
    if (!name.startsWith(aside('')) && !keep.includes(name as TextKey)) localStorage.removeItem(named(name))
  }
  if (!open.length) return
  // A full device has no room for two copies, nor always for the longest record. The database has that one too.
  const short = open.filter(([key]) => key !== 'order_data')
  if (short.length) localStorage.setItem(place, JSON.stringify(Object.fromEntries(short)))
  try {
    localStorage.setItem(place, JSON.stringify(Object.fromEntries(open)))
  } catch (error) {
    console.error('The offline orders are in the database alone', error)
  }
}

/** Gives a merchant's staff back what was put aside for that merchant. */
export function resume(storeId: string): void {
  const text = localStorage.getItem(named(aside(storeId)))
  if (!text) return
  localStorage.removeItem(named(aside(storeId)))
  for (const [key, value] of Object.entries(JSON.parse(text))) localStorage.setItem(named(key), String(value))
}
