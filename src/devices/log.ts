/** What a device says went wrong. */
export function reason(error: unknown): string {
  const { errorMessage, message } = (error ?? {}) as { errorMessage?: string; message?: string }
  return String(errorMessage || message || '')
}

const secret = /^(text|data|line\d|token|value|(reversed)?(dec|hex)Id)$/i

/** A record as the log shows it: texts of receipts, codes and card numbers count, but aren't written down. */
export const brief = (record: unknown): string =>
  JSON.stringify(record ?? {}, (key, value) =>
    secret.test(key) && typeof value === 'string' ? `(${value.length})` : value,
  )

/**
 * A code as the log shows it: enough to see that the right one was read, not enough to use it. A product's code of up to
 * `open` characters is no secret.
 */
export const masked = (code = '', open = 0): string => (code.length > open ? `…${code.slice(-4)}` : code)
