import { settings } from '../installation.ts'
import { listed, parsed, present } from '../lib/lists.ts'
import { inTurn } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { valuesOf } from '../lib/page/fields.ts'
import { append } from '../lib/page/html.ts'
import { page } from '../lib/page/leaving.ts'
import { el, setText, show } from '../lib/page/page.ts'
import { warn } from '../lib/page/sure.ts'
import { option, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { service } from '../lib/service/service.ts'
import { fingerprints } from '../lib/store/fingerprint.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row, run, type Step } from '../pos.ts'
import type { HeldCart } from '../sale/types.ts'
import { networkIsLost } from '../shell/network.ts'
import type { StaffState } from '../stored.ts'
import { chg_item_col, on_receipt_qty_change } from './preferences.ts'

/** The fields of the settings dialog that belong to the state. */
const choices = ['sync_stock', 'item_col', 'discard_floor', 'drawer_id', 'tmp_cart_auto_clean', 'pos_lang'] as const
const receipt = ['receipt_qty', 'receipt_title0', 'receipt_title1', 'receipt_title2']

/** While staff look at another shop, its drawers are listed: their own is the one that was saved. */
const looksElsewhere = () => ![store.get('shop_id'), ''].includes(el('setshopname').value)

/** The state as this device has it now. */
const current = (): StaffState => ({
  savecartlist: JSON.stringify(store.get('savecartlist')),
  savekeyword: JSON.stringify(store.get('savekeyword')),
  warehouse_id: store.get('warehouse_id'),
  print_qty: valuesOf(receipt),
  ...valuesOf(choices),
  ...(looksElsewhere() && { drawer_id: store.get('terminal_state').drawer_id ?? '' }),
})

/** The state as it is remembered. */
const remembered = (state: StaffState): StaffState => ({
  ...state,
  savecartlist: fingerprints(listed(state.savecartlist)).join(' '),
})

/** A choice stays even if the list lacks it, or lacks it yet: the drawers come later than their choice. */
export function choose(id: string, value: unknown): void {
  const field = el<HTMLSelectElement>(id)
  const text = String(value ?? '')
  if (field.options && ![...field.options].some(({ value }) => value === text)) append(field, option(text, '…'))
  field.value = text
}

function showChoices(state: Partial<StaffState>): void {
  for (const id of choices) if (state[id] != null) choose(id, state[id])
  for (const id of receipt) if (state.print_qty?.[id] != null) choose(id, state.print_qty[id])
  on_receipt_qty_change()
}

/** The choices as they were last, until the service tells, and in case it doesn't. */
export function restore_settings(): void {
  showChoices({ ...store.get('terminal_state'), pos_lang: store.get('clang') })
  pos.change_clang_active()
  chg_item_col()
}

interface Stored extends Omit<StaffState, 'print_qty'> {
  /** The lists and the receipt's titles, as JSON texts. */
  bookmark: string
  keyword: string
  print_qty: string
  lang: string
}

/** One of the service's lists; nothing where it has none, or none that anybody can read. */
function listOf<Entry>(text: unknown): Entry[] | undefined {
  const list = listed<Entry>(text)
  return list.length || Array.isArray(parsed(text)) ? list : undefined
}

/** The next cart that is parked would take the place of a list that nobody can read: its text is kept on this device. */
function keepUnreadable(carts: string): void {
  if (store.get('unreadable_savecartlist') === carts) return
  store.set('unreadable_savecartlist', carts)
  warn(
    '你的暫存清單未能讀取，已另行保存在此裝置。請勿清除瀏覽器資料，並聯絡技術支援。',
    'Your held orders cannot be read. They are kept aside on this device: do not clear the browser’s data, and call support.',
  )
}

/** The service's list in place of ours; but until the two have met, what was saved here is new to the service. */
function joined<Entry>(theirs: Entry[] | undefined, ours: readonly Entry[]): readonly Entry[] {
  if (!theirs) return ours
  if (store.has('terminal_state')) return theirs
  return [...new Map([...theirs, ...ours].map((entry) => [JSON.stringify(entry), entry])).values()]
}

/** Takes over what the service holds; what it lacks or garbled stays. */
function take(stored: Partial<Stored>): void {
  const [keywords, carts] = [listOf<string>(stored.keyword), listOf<HeldCart>(stored.bookmark)]
  if (!carts && present(stored.bookmark)) keepUnreadable(stored.bookmark!)
  store.set('savekeyword', joined(keywords, store.get('savekeyword')))
  store.set('savecartlist', joined(carts, store.get('savecartlist')))
  // A list that is open already names them by their old places.
  pos.show_held_carts()
  // The older services keep no language: it stays as this device has it.
  if (stored.lang !== undefined) store.set('clang', stored.lang === '_en' ? '_en' : '')
  const print_qty = parsed<StaffState['print_qty']>(stored.print_qty) ?? {}
  showChoices({ ...stored, print_qty, pos_lang: store.get('clang') })
  // What this device alone has is still to be saved.
  const lists = { savekeyword: JSON.stringify(keywords || []), savecartlist: JSON.stringify(carts || []) }
  store.set('terminal_state', remembered({ ...current(), ...lists }))
  pos.change_clang_active()
}

/** Asks for the service's state. One that is older than a change made here replaces nothing. */
async function meet(): Promise<'unknown' | 'same' | 'newer here'> {
  const known = JSON.stringify(store.has('terminal_state') ? store.get('terminal_state') : remembered(current()))
  const reply = await service.post<Stored>(
    'download_tmp',
    { staffemail: store.get('my_email'), warehouse_id: store.get('warehouse_id') },
    { busy: true, quiet: true },
  )
  if (reply.lost || reply.over || reply.status >= 500) return 'unknown'
  const changed = JSON.stringify(remembered(current())) !== known
  if (!reply.ok) store.set('terminal_state', {})
  else if (!changed || !store.has('terminal_state')) take(reply)
  const saved = JSON.stringify(remembered(current())) === JSON.stringify(store.get('terminal_state'))
  return saved && !changed ? 'same' : 'newer here'
}

async function save(): Promise<void> {
  setText('#upload_print_qty', t('存儲中...', 'Saving...'))
  const seen = store.has('terminal_state') || (await meet()) !== 'unknown'
  const state = current()
  const reply = seen ? await service.post('upload_tmp', { staffemail: store.get('my_email'), ...state }) : undefined
  setText('#upload_print_qty', t('存儲', 'Save'))
  if (reply?.ok) {
    store.set('terminal_state', remembered(state))
    chg_item_col()
  } else if (!reply || reply.refused) toast.error(t('未能存儲設置', 'The settings could not be saved'))
}

/**
 * Saves the whole state after every change of a part of it, but never over one that this device hasn't seen. One at a
 * time: an older one that came last would bring back held carts that were sold.
 */
export const upload_tmp = (): Promise<void> => inTurn(save, 'settings')

/** How the start goes on once the state is there, or known not to come. */
export const steps_after_state = (): Step[] => [
  op.show_keywords,
  op.mark_held_carts,
  op.download_product,
  () => show('.pos_lang_area', settings.languageChoiceStores.includes(store.get('store_id'))),
  () => show('.admin_area', !['7', '8'].includes(store.get('role_id'))),
  op.show_payment_methods,
  chg_item_col,
  op.updateAmount,
]

/** Fetches the staff member's state, and goes on with the start whatever comes of it. */
export async function download_tmp(): Promise<void> {
  store.set('discount_product_list', {})
  const state = await meet().catch((error): 'unknown' => {
    console.error('The state could not be taken over', error)
    return 'unknown'
  })
  if (state === 'newer here') pos.upload_tmp()
  run(pos.steps_after_state())
  if (state !== 'unknown' || page.leaving) return
  if (networkIsLost()) return pos.start_without_service()
  dialog.confirm(
    t(
      '未能取得你的設置和暫存清單，現以本機的資料繼續。是否再試一次？',
      'Your settings and held orders could not be loaded. Those on this device are used for now. Try again?',
    ),
    () => pos.download_tmp(),
  )
}

export const staffStateRows: Row[] = [
  ['change', '#drawer_id', () => !looksElsewhere() && pos.upload_tmp()],
  ['click', '#upload_print_qty', op.upload_tmp],
  ['change', '#sync_stock, #item_col, #discard_floor, #tmp_cart_auto_clean', op.upload_tmp],
]
