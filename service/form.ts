/**
 * Turns a form body into nested objects and lists: decode splits each name at its brackets and
 * walks down one key at a time.
 */
export type Value = string | Value[] | { [member: string]: Value }
export type Fields = Record<string, Value>

/** Reads a form with nested fields at any depth: `cart[A-1][item_qty]=2`, `ids[]=7`. */
export function decode(body: string): Fields {
  const fields: Fields = Object.create(null)
  for (const [name, value] of new URLSearchParams(body)) {
    const bracket = name.indexOf('[')
    const path = bracket < 0 ? [] : [...name.slice(bracket).matchAll(/\[([^\]]*)\]/g)].map((match) => match[1]!)
    const keys = [bracket < 0 ? name : name.slice(0, bracket), ...path]
    let at = fields as Record<string, Value>
    keys.forEach((key, depth) => {
      const next = keys[depth + 1]
      const slot = Array.isArray(at) && key === '' ? String(at.length) : key
      if (next === undefined) at[slot] = value
      else {
        // The key after this one decides the container. For ids[]=7 it is empty, so ids becomes a
        // list and 7 takes slot 0.
        at[slot] ??= next === '' ? [] : Object.create(null)
        at = at[slot] as Record<string, Value>
      }
    })
  }
  return fields
}
