// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what this is about
const controls = /[\u0000-\u001f\u007f-\u009f]/g

/** A name on its way to a printer or its display. Control characters are commands there: one of them opens the drawer. */
export const printable = (name: unknown): string => String(name ?? '').replace(controls, '')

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
