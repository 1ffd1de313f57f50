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
