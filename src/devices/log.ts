/** What a device says went wrong. */
export function reason(error: unknown): string {
  if (typeof error === 'string') return error
  const { errorMessage, message } = (error ?? {}) as { errorMessage?: string; message?: string }
  return String(errorMessage || message || '')
}

/** Whether `brief` and `masked` hide nothing, as on the pages for trying devices, which have no customer's data. */
let isTrial = false
export const showWhole = (): void => {
  isTrial = true
}

const secret = /^(text|data|token|value|(reversed)?(dec|hex)Id)$/i

/** A record as the log shows it. Of receipts, codes and card numbers it shows only the length. */
export const brief = (record: unknown): string =>
  JSON.stringify(record ?? {}, (key, value) =>
    !isTrial && secret.test(key) && typeof value === 'string' ? `(${value.length})` : value,
  )

/** A code as the log shows it: enough to see that the right one was read. Product codes are short, and no secret. */
export const masked = (code: string): string => (isTrial || code.length <= 14 ? code : `…${code.slice(-4)}`)

/** Writes a line where the page shows its log, and gives it back as it stands there. */
export function note(message: string): string {
  const line = `[${new Date().toISOString().slice(11, 19)}] ${message}\n`
  const pane = document.getElementById('log')
  pane?.append(line)
  requestAnimationFrame(() => pane?.scrollTo?.(0, pane.scrollHeight))
  return line
}
