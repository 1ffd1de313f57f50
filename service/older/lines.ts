import { type Answer, type Command, type Commands, refusal } from '../command.ts'
import type { Value } from '../form.ts'
import { linesOf } from '../orders/orders.ts'
import { conversions, pick } from './older.ts'

type Line = Record<string, string>

const changed = (lines: Value | undefined, change: (line: Line) => object): Value =>
  Object.fromEntries(linesOf(lines).map(([key, line]) => [key, change(line)])) as Value

/**
 * Before the seventh generation, a line had one number for the points of all its pieces. It was positive even for returned goods.
 */
function readPoints({ item_ptu, item_pt, ...line }: Line): Line {
  const pieces = Number(line.item_qty)
  const [used, earned] = [item_ptu, item_pt].map((points) => Math.sign(pieces) * Number(points))
  return {
    ...line,
    item_ptu: String(used! / pieces),
    item_ptu_total: String(used),
    item_pt: String(earned),
    item_pt_total: String(earned),
  }
}

export const beforeSeventh: typeof conversions = {
  ...conversions,
  check_stock: ({ show_cart_data }) => ({ show_cart_data: changed(show_cart_data, readPoints) }),
  checkout_pos_v4: (fields) => ({
    ...conversions.checkout_pos_v4!(fields),
    cart_list: changed(fields.cart_list, readPoints),
  }),
}

/** The sixth generation reads one number for the points of all pieces of a line. */
export const tellPoints = ({ order_product, ...answer }: Answer): Answer => ({
  ...answer,
  order_product: Array.isArray(order_product)
    ? order_product
    : changed(order_product as Value, (line) => ({ ...line, item_ptu: Number(line.item_ptu) * Number(line.item_qty) })),
})

const safe = (text: unknown): string => String(text ?? '').replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** Writes some texts of an order as markup. */
export const inMarkup = ({ needs, run }: Command, ...names: string[]): Command => ({
  needs,
  run(call) {
    const answer = run(call)
    const texts = names.filter((name) => name in answer).map((name) => [name, safe(answer[name]).split('\n')] as const)
    return { ...answer, ...Object.fromEntries(texts.map(([name, lines]) => [name, `<b>${lines.join('<br>')}</b>`])) }
  },
})

/** What the fifth generation reads of an order's line. */
const shown =
  'item_thumb item_code item_name item_subname sub_barcode sub_sku item_subtotal arr_date item_price item_qty'

export const withShownLines = ({ needs, run }: Command): Command => ({
  needs,
  run(call) {
    const { order_product, ...answer } = run(call)
    return { ...answer, order_product: linesOf(order_product as Value).map(([, line]) => pick(shown, line)) }
  },
})

/** What the fourth and fifth generations send for a line, besides its original prices, whose names end in `_nochg`. */
const known =
  'itemtype item_id stock_id sub_sku sub_barcode item_name sub_name item_o_price item_price item_ptu item_qty item_img item_inStock item_subtotal item_subototal super_price item_pt'.split(
    ' ',
  )

const knownToSixth = [
  ...known,
  ...'nowprice super_option_total super_option_text super_option_json super_option_val'.split(' '),
]

const knownToNinth = [
  ...knownToSixth,
  ...'price_change item_ptu_total item_pt_total package_val package_items package_items_chk package_edit_date'.split(
    ' ',
  ),
  ...'oversale stock_status item_type real_id item_subname item_subname_en discount_product dp_id status'.split(' '),
]

/** Refuses a cart with lines that the older sales screen wouldn't send. */
const strictly = ({ needs, run }: Command, isTheirs: (names: string[]) => boolean): Command => ({
  needs,
  run(call) {
    const lines = linesOf(call.fields.cart_list ?? call.fields.show_cart_data)
    const names = lines.map(([, line]) => Object.keys(line).filter((name) => !name.endsWith('_nochg')))
    return names.every(isTheirs) ? run(call) : refusal('No older screen sends such lines.')
  },
})

export const withShortLines = (
  commands: Commands,
  isTheirs = (names: string[]): boolean => names.join() === known.join(),
): Commands => ({
  ...commands,
  ...Object.fromEntries(
    ['check_stock', 'checkout_pos_v4'].flatMap((todo) =>
      commands[todo] ? [[todo, strictly(commands[todo], isTheirs)]] : [],
    ),
  ),
})

/** Lines of returned goods lack some fields, so only unknown ones are refused. */
const withLines =
  (known: string[]) =>
  (commands: Commands): Commands =>
    withShortLines(commands, (names) => names.every((name) => known.includes(name)))

export const withLinesOfSixth = withLines(knownToSixth)
export const withLinesOfNinth = withLines(knownToNinth)
