import { records, type TextKey, withoutUploadedGoods } from '../../stored.ts'
import { html, put } from '../page/html.ts'
import { page } from '../page/leaving.ts'

type Records = typeof records
type RecordKey = keyof Records
export type Key = RecordKey | TextKey
/** A record that several features hold at once. None may change it: make a copy instead. */
type Unchanging<T> = T extends object ? { readonly [Name in keyof T]: Unchanging<T[Name]> } : T

/** A missing key, a stored null and a stored pair of quotes all mean: nothing there. */
const none = (text: string | null): text is null | '' =>
  text === null || text === '' || text === 'null' || text === '""'

/**
 * All but the current sales screen put a mark of their own before the names of what they keep on a device. So two of them
 * can be used side by side.
 */
export const screen = { mark: '' }

const named = (key: string): string => screen.mark + key
const isOwn = (name: string): boolean => (screen.mark ? name.startsWith(screen.mark) : !/^\w+:/.test(name))

/** The device has no room left, even without the keys that can be given up. */
export class StoreFull extends Error {}

/** What is deleted or shortened on a full device, in this order. */
const dispensable = (): [name: string, left: (text: string) => string][] => [
  [named('order_data'), withoutUploadedGoods],
  // These two can be deleted: the customers' page and the sales screen soon download them again.
  ['display:open_products', () => ''],
  [named('package_items'), () => ''],
  // Most receipts that didn't print can still be printed from the order history.
  [named('unprinted'), () => ''],
]

function write(storage: Storage, name: string, text: string, [next, ...others] = dispensable()): void {
  try {
    storage.setItem(name, text)
  } catch {
    if (!next) throw new StoreFull(name)
    const [spare, left] = next
    const old = storage.getItem(spare)
    if (spare === name) text = left(text) || text
    else if (old) storage.setItem(spare, left(old))
    write(storage, name, text, others)
  }
}

/** One of the two key-value stores of the page. Records are kept as JSON, everything else as its text. */
function keyValueStore(storage: Storage) {
  /** Records as they were last read or written, with their texts: to parse a long one at each read would be slow. */
  const known = new Map<string, { text: string | null; value: unknown }>()

  function read(key: RecordKey, text: string | null): unknown {
    if (none(text)) return null
    try {
      return JSON.parse(text)
    } catch {
      write(storage, named(`unreadable_${key}`), text)
      return null
    }
  }

  /** All callers get the same record, so none may change it. */
  function get<K extends RecordKey>(key: K): Unchanging<Records[K]>
  function get(key: TextKey): string
  function get(key: Key): unknown
  function get(key: Key): unknown {
    const text = storage.getItem(named(key))
    if (!(key in records)) return none(text) ? '' : text
    let { value, text: before } = known.get(named(key)) ?? {}
    if (before !== text) {
      value = read(key as RecordKey, text)
      known.set(named(key), { text, value })
    }
    const empty = records[key as RecordKey]
    const fits = value && typeof value === 'object' && Array.isArray(value) === Array.isArray(empty)
    return fits ? value : empty
  }

  /** The record itself is kept, not a copy: don't change it afterwards. */
  function set<K extends RecordKey>(key: K, value: Unchanging<Records[K]> | undefined): void
  function set(key: TextKey, value: string | number | null | undefined): void
  function set(key: Key, value: unknown): void {
    if (page.storesNothing) return
    const text = key in records ? JSON.stringify(value ?? null) : String(value ?? null)
    // Reading is faster than writing.
    const isNew = storage.getItem(named(key)) !== text
    if (isNew) write(storage, named(key), text)
    // `get` compares the stored text with `kept`, which is much faster if both were read from the store. On a full device,
    // `kept` may be only a part of `text`.
    const kept = storage.getItem(named(key))
    if (key in records && kept?.length === text.length) known.set(named(key), { text: kept, value })
    if (isNew) own.changed(key)
  }

  const own = {
    get,
    set,
    has: (key: Key): boolean => !none(storage.getItem(named(key))),
    remove(key: Key): void {
      if (page.storesNothing || storage.getItem(named(key)) === null) return
      storage.removeItem(named(key))
      own.changed(key)
    },
    /** The names of all that this screen keeps, without its mark. */
    names: () =>
      Object.keys(storage)
        .filter(isOwn)
        .map((name) => name.slice(screen.mark.length) as Key),
    /** Called after this page has written or removed a key. */
    changed: (_key: Key): void => {},
  }
  return own
}

/** If the browser is set to keep no data, the page can't work. Staff only see how to change that. */
function storages(): [lasting: Storage, ofTab: Storage] {
  try {
    return [localStorage, sessionStorage]
  } catch (error) {
    const zh = '請在瀏覽器設定中允許此網站保存資料（Cookie），否則無法登入。'
    const en = 'To log in, allow this site to keep data (cookies) in the settings of the browser.'
    put(document.querySelector('main')!, html`<p>${zh}</p><p lang="en">${en}</p>`)
    throw error
  }
}
const [lasting, ofTab] = storages()

/** What outlives the page. */
export const store = keyValueStore(lasting)
/** What ends with the browser tab. */
export const session = keyValueStore(ofTab)
