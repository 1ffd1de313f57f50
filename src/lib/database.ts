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

let opened: Promise<IDBDatabase> | undefined

async function products(mode: IDBTransactionMode): Promise<IDBObjectStore> {
  if (!opened) {
    const request = indexedDB.open(`${screen.mark}ridodi.db`, 1)
    request.onupgradeneeded = () => request.result.createObjectStore('products')
    opened = answer(request)
    opened.catch(() => (opened = undefined))
  }
  return (await opened).transaction('products', mode).objectStore('products')
}

/** Texts by name that are too large for the key-value stores. They stay on the device through a sign-out. */
export const database = {
  async get(name: string): Promise<string | undefined> {
    return answer((await products('readonly')).get(name))
  },

  /** Tells whether an older text of that name was replaced. */
  async set(name: string, data: string): Promise<boolean> {
    const table = await products('readwrite')
    const older = await answer(table.getKey(name))
    table.put(data, name)
    await committed(table.transaction)
    return older !== undefined
  },
}
