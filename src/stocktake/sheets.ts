/*
 * Lists the stocktake sheets of the current shop, filters them, and adds or deletes sheets.
 * `inventory_order_list` puts each reply into the variables of this module, and
 * `getsearch_inventory` draws from them, so typing in the filter sends no request. After a sheet
 * is added or deleted, the list is asked for again instead of being changed here. Other code is
 * reached through `pos`, and deleting goes through `underCover`, so that it never runs alongside a
 * save.
 */
import { listed } from '../lib/lists.ts'
import { fillPair } from '../lib/page/fields.ts'
import { type Html, html, icon, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { renewing } from '../lib/page/moved.ts'
import { notLoaded } from '../lib/page/not-loaded.ts'
import { el } from '../lib/page/page.ts'
import { sure } from '../lib/page/sure.ts'
import { both, named, option, t } from '../lib/page/texts.ts'
import { change, tellSuccess } from '../lib/service/change.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row } from '../pos.ts'
import { selectmenu } from './category-options.ts'
import { forget, open, sender, senderOf } from './open-sheet.ts'
import { underCover } from './saving.ts'
import { nameOf, type StocktakeSheet } from './sheet.ts'

/** The name and colour of each status. */
const statuses: Record<string, readonly [zh: string, en: string, colour: string]> = {
  '0': ['盤點中', 'Counting', 'grey'],
  '11': ['不符合', 'Not Compliant', 'red'],
  '12': ['已校正', 'Corrected', 'blue'],
  '20': ['完成', 'Complete', 'green'],
}

/**
 * A status that isn't in the table gives an empty label instead of an error.
 */
function badge(status: unknown): Html {
  const [zh, en, colour] = statuses[String(status)] ?? ['', '', '']
  return html`<span class="label status ${colour}">${both(zh, en)}</span>`
}

/**
 * Replaced as a whole by each reply that wasn't overtaken; the filter leaves it as it is.
 */
let sheets: StocktakeSheet[] = []
/** What came in place of the sheets, if they couldn't be loaded. */
let failure: Reply | undefined
/** The warehouse whose sheets were asked for last. */
let listedOf = ''
let showsStaff = true

/** What the filter looks through, in both languages. */
function searchText(sheet: StocktakeSheet): string {
  const { id, status, up_date } = sheet
  const [zh, en] = statuses[String(status)] ?? ['', '']
  // Must be lower case, as the wanted text is. Status 11 is found by "not compliant" and by "不符合",
  // whichever language the page shows.
  return `#${id} ${zh} ${en} ${up_date} ${nameOf(sheet)}`.toLowerCase()
}

function row(sheet: StocktakeSheet): Html {
  const { id, inventory_no, staff_email, up_date, item_qty, status } = sheet
  const own = staff_email === store.get('my_email')
  // False for a colleague's sheet, otherwise a number. The `!!` below keeps a 0 from being passed
  // on as content.
  const unsaved = own && Object.keys(store.get('stocktake_counts')[id]?.counts ?? {}).length
  return html`<li class="row${!own && ' others'}">
    <button class="inventory_order_detail" data-id="${id}">
      <span class="what">${badge(status)} <b>${nameOf(sheet)}</b></span>
      <small class="soft">${showsStaff && `${staff_email} `}${up_date}</small>
      ${!!unsaved && html`<small class="label">${both(`${unsaved} 項盤點未儲存`, `Not saved: ${unsaved}`)}</small>`}
      <b class="num">${item_qty}</b>
    </button>
    ${own && html`<button class="bare danger inventory_del" data-id="${id}" data-inventory_no="${inventory_no}" title="${t('刪除', 'Delete')}">${icon('trash')}</button>`}
  </li>`
}

/** Shows the sheets that contain a text. Without one, shows all. */
export function getsearch_inventory(text: string): void {
  const wanted = text.toLowerCase()
  const found = wanted ? sheets.filter((sheet) => searchText(sheet).includes(wanted)) : sheets
  put(el('inventory_count'), html`${!failure && `(${found.length})`}`)
  // After a failure, "No inventory sheet" could be untrue, so the reason is shown instead, and the
  // number above is left out.
  const none = failure
    ? html`<li>${notLoaded(failure)}</li>`
    : html`<li class="soft">${both('沒有盤點單', 'No inventory sheet')}</li>`
  put(el('inventory_order_html'), found.length ? html`${found.map(row)}` : none)
}

export async function inventory_order_list(): Promise<void> {
  // Set before the request is sent, so that closing the settings meanwhile doesn't ask for the
  // same shop again.
  listedOf = store.get('warehouse_id')
  const answer = service.post<{ inventory_list: StocktakeSheet[] | null; getrole_id: unknown }>(
    'inventory_order_list',
    { ...sender(), staffmail: store.get('my_email') },
    { busy: true, latest: true, quiet: true },
  )
  const reply = await renewing('inventory_order_html', answer)
  // A newer request has overtaken this one. Its reply must neither replace the newer list nor be
  // kept as a failure.
  if (reply.over) return
  failure = reply.ok ? undefined : reply
  sheets = listed(reply.inventory_list)
  showsStaff = String(reply.getrole_id) !== '7'
  // Comes last, since it draws from the three variables set above. The filter text is still in its
  // field, so the new list is filtered by it at once.
  getsearch_inventory(el('inventory_searchorderinfo').value)
}

/** Fills the filters for a new sheet: categories and suppliers. */
function show_stocktake_filters(): void {
  const all = (value: string) => option(value, '全部', 'All')
  const english = store.get('item_type_arr_en')
  const categories = selectmenu(store.get('category'), store.get('vela_category_list'))
  const suppliers = store.get('supplier_list').map(({ id, supplier_name }) => option(id, supplier_name))
  // The value of an option is its index in `item_type_arr`, and the English name is taken from the
  // same index, so both lists must have the same order.
  put(
    el('inventory_item_type'),
    html`${store.get('item_type_arr').map((zh, type) => option(type, ...named(zh, english[type])))}`,
  )
  // "All" is sent as 0 for the category, but as an empty text for the supplier.
  put(el('inventory_item_category'), html`${all('0')}${categories}`)
  put(el('inventory_item_supplier'), html`${all('')}${suppliers}`)
}

/**
 * Staff may have changed the shop in the settings. A sheet of the old list would then be asked for, or deleted, in the
 * new shop's warehouse.
 */
function listAgainElsewhere(): void {
  // An empty `listedOf` means that no list was asked for yet, so there is nothing to replace.
  if (listedOf && listedOf !== store.get('warehouse_id')) pos.inventory_order_list()
}

async function add_inventory_order(): Promise<void> {
  const reply = await change('add_inventory_order', {
    ...sender(),
    item_type: el('inventory_item_type').value,
    product_status: el('inventory_item_status').value,
    category: el('inventory_item_category').value,
    supplier_id: el('inventory_item_supplier').value,
    inventory_title_name: el('inventory_title_name').value,
  })
  // After a refusal the box stays open with what staff have entered. If the answer was lost, the
  // sheet may exist all the same, so the box closes and the new list shows whether it does.
  if (!reply.ok && !reply.lost) return
  modal.close('inventory_add')
  if (reply.ok) tellSuccess()
  await pos.inventory_order_list()
}

/**
 * `underCover` lets saves end first. If they take longer than 15 seconds, nothing is deleted and
 * staff are told to try again.
 */
const inventory_del = (inventory_order_id: string) =>
  underCover(async () => {
    const reply = await change('inventory_del', senderOf(inventory_order_id), true)
    if (reply.ok) {
      // Otherwise the deleted sheet would still be the open one, and a later save could send its
      // counts.
      if (open.sheet?.about.id === inventory_order_id) open.sheet = undefined
      forget(inventory_order_id)
      tellSuccess()
    }
    // After a lost answer the sheet may be gone or not: the list is asked for, but this device's
    // counts are kept. The call isn't awaited, so the page isn't covered until the list arrives.
    if (reply.ok || reply.lost) pos.inventory_order_list()
  })

/**
 * The number is only for the question; the request goes by `id`.
 */
async function on_inventory_del_click({ dataset }: HTMLElement): Promise<void> {
  const { id, inventory_no } = dataset
  const [zh, en] = [`是否要刪除盤點單#${inventory_no}?`, `Do you want to delete the inventory order#${inventory_no}?`]
  if (await sure(zh, en)) inventory_del(id!)
}

const clearFilter = () => {
  fillPair('inventory_searchorderinfo')
  getsearch_inventory('')
}

/**
 * The choices for a new sheet are filled in when its box is first opened. Once the item types have
 * options, they aren't filled again, so what staff chose before stays.
 */
export const sheetsRows: Row[] = [
  ['opened', '#inventory_list', op.inventory_order_list],
  ['click', '#inventory_order_html .again', op.inventory_order_list],
  ['closed', '#settingModal', listAgainElsewhere],
  [
    'click',
    '[data-dialog=inventory_add]',
    () => el('inventory_item_type').childElementCount || show_stocktake_filters(),
  ],
  ['click', '#inventory_add_btn', add_inventory_order],
  ['input', '#inventory_searchorderinfo, #inventory_searchorderinfos', ({ value }) => getsearch_inventory(value)],
  ['click', '#inventory_search_close', clearFilter],
  ['click', '.inventory_del', on_inventory_del_click],
]
