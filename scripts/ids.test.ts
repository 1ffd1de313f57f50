/*
 * Reads the sources and pages as plain text and gathers the ids that their markup can give to
 * elements. It then checks that the ids which code looks up by a literal name, or in the selectors
 * of table rows, are among them. Nothing is rendered, so an id written in a form that the patterns
 * don't match goes unnoticed.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'

/** Controls in the markup that the service composes: of an order's payment, and of a member's menu. */
const fromService = ['conn_tel', 'updatepayway', 'refundpayment', 'chgpayment', 'chgpayment2', 'refund_voucher_modal']

const files = ['src', 'pages'].flatMap((folder) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => `${folder}/${file}`),
)
const texts = files
  .filter((file) => /\.(ts|html)$/.test(file) && !/test|fixture/.test(file))
  .map((file) => [file, readFileSync(file, 'utf8')] as const)

it('names no element that no page has', () => {
  const ids = new Set(fromService)
  const beginnings: string[] = []
  for (const [, text] of texts) {
    for (const [, pair, id, begins] of text.matchAll(/(<pair )?\bid="([^"$]*)(\$\{)?/g)) {
      if (begins) beginnings.push(id!)
      else ids.add(id!)
      // A pair counts for two elements: `<pair id="size"` gives `size` and `sizes`.
      if (pair) ids.add(`${id}s`)
    }
    for (const [, id] of text.matchAll(/\b(?:boxId|id): '([\w-]+)'/g)) ids.add(id!)
  }
  // An id like `row_${n}` is known only by its beginning, `row_`. An empty beginning is passed
  // over, since it would match anything.
  const isThere = (id: string) => ids.has(id) || beginnings.some((start) => start && id.startsWith(start))
  const unknown = texts.flatMap(([file, text]) => {
    const read = [...text.matchAll(/\b(?:el(?:<[^>]*>)?|fillPair)\('([\w-]+)'\)/g)].map(([, id]) => id!)
    const rows = [...text.matchAll(/\['[a-z ]+', '([^']+)', /g)].flatMap(([, selector]) =>
      [...selector!.matchAll(/#([\w-]+)/g)].map(([, id]) => id!),
    )
    return [...read, ...rows].filter((id) => !isThere(id)).map((id) => `${file}: ${id}`)
  })
  expect(unknown).toEqual([])
})
