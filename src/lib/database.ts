import type { KeptSale } from '../offline/queue.ts'
import { screen } from './store.ts'

const answer = <Result>(request: IDBRequest<Result>): Promise<Result> =>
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
function table<Value>(file: string, name: string, durability: IDBTransactionDurability = 'default') {
  let opened: Promise<IDBDatabase> | undefined

  async function open(mode: IDBTransactionMode): Promise<IDBObjectStore> {
    if (!opened) {
      const request = indexedDB.open(`${screen.mark}${file}`, 1)
      request.onupgradeneeded = () => request.result.createObjectStore(name)
      opened = answer(request)
      opened.catch(() => (opened = undefined))
    }
    return (await opened).transaction(name, mode, { durability }).objectStore(name)
  }

  return {
    async get(key: string): Promise<Value | undefined> {
      return answer((await open('readonly')).get(key))
    },

    /** Reads nothing of the value itself, which may be long. */
    async has(key: string): Promise<boolean> {
      return (await answer((await open('readonly')).getKey(key))) !== undefined
    },

    async all(): Promise<Value[]> {
      return answer((await open('readonly')).getAll())
    },

    /** Tells whether an older value of that name was replaced. */
    async set(key: string, value: Value): Promise<boolean> {
      const entries = await open('readwrite')
      const older = answer(entries.getKey(key))
      entries.put(value, key)
      await committed(entries.transaction)
      return (await older) !== undefined
    },

    async remove(key: string): Promise<void> {
      const entries = await open('readwrite')
      entries.delete(key)
      await committed(entries.transaction)
    },
  }
}

/** Texts by name that are too large for the key-value stores, or their bytes. They stay on the device through a sign-out. */
export const database = table<string | ArrayBuffer>('ridodi.db', 'products')

/** Sales that no service knows yet. */
export const sales = table<KeptSale>('sales.db', 'sales', 'strict')
