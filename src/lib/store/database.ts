import { within } from '../wait.ts'
import { StoreFull, screen } from './store.ts'

type Work<Result> = (entries: IDBObjectStore) => Promise<Result>

const resultOf = <Result>(request: IDBRequest<Result>): Promise<Result> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const committed = (transaction: IDBTransaction): Promise<void> =>
  new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve()
    transaction.onabort = () => reject(transaction.error)
  })

/** One table in a database of its own. A `strict` one writes through to the disk, so that a power cut takes nothing. */
export function table<Value>(file: string, name: string, durability: IDBTransactionDurability = 'default') {
  let opened: Promise<IDBDatabase> | undefined

  function open(): Promise<IDBDatabase> {
    const request = indexedDB.open(`${screen.mark}${file}`, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(name)
    return resultOf(request)
  }

  async function attempt<Result>(mode: IDBTransactionMode, work: Work<Result>): Promise<Result> {
    opened ??= open()
    const connection = opened
    try {
      // Some browsers open no database until they are started anew, and never say so.
      const base = await within(10_000, connection, 'The database does not open')
      return await work(base.transaction(name, mode, { durability }).objectStore(name))
    } catch (error) {
      if ((error as Error | null)?.name === 'QuotaExceededError') throw new StoreFull(name)
      if (opened === connection) opened = undefined
      throw error
    }
  }

  /** iOS closes the connection while the app is in the background. The next use then fails, and is tried again on a new one. */
  const use = <Result>(mode: IDBTransactionMode, work: Work<Result>): Promise<Result> =>
    attempt(mode, work).catch((error) => {
      if (error instanceof StoreFull) throw error
      return attempt(mode, work)
    })

  return {
    get: (key: string): Promise<Value | undefined> => use('readonly', (entries) => resultOf(entries.get(key))),

    /** Reads nothing of the value itself, which may be long. */
    has: async (key: string): Promise<boolean> =>
      (await use('readonly', (entries) => resultOf(entries.getKey(key)))) !== undefined,

    all: (): Promise<Value[]> => use('readonly', (entries) => resultOf(entries.getAll())),

    /** Tells whether an older value of that name was replaced. */
    set: (key: string, value: Value): Promise<boolean> =>
      use('readwrite', async (entries) => {
        const older = resultOf(entries.getKey(key))
        entries.put(value, key)
        const [before] = await Promise.all([older, committed(entries.transaction)])
        return before !== undefined
      }),

    /** Writes many entries at once: a strict table takes a while for each write. */
    setAll: (values: readonly (readonly [key: string, value: Value])[]): Promise<void> =>
      use('readwrite', (entries) => {
        for (const [key, value] of values) entries.put(value, key)
        return committed(entries.transaction)
      }),

    remove: (...keys: string[]): Promise<void> =>
      use('readwrite', (entries) => {
        for (const key of keys) entries.delete(key)
        return committed(entries.transaction)
      }),
  }
}

/** Texts, or their bytes, that are too large for the key-value stores. They stay on the device after a sign-out. */
export const database = table<string | ArrayBuffer>('ridodi.db', 'products')
