import { chooseDrawer, drawerChoice } from '../backoffice/drawer.ts'
import { heldMarks, heldNames, namesIn, removedCarts } from '../cart/held-marks.ts'
import { settings } from '../installation.ts'
import { parsed, present, wholeList } from '../lib/lists.ts'
import { inTurn } from '../lib/one-at-a-time.ts'
import { valuesOf } from '../lib/page/fields.ts'
import { append } from '../lib/page/html.ts'
import { page } from '../lib/page/leaving.ts'
import { el, setText, show } from '../lib/page/page.ts'
import { agreed, warn } from '../lib/page/sure.ts'
import { option, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { still } from '../lib/still.ts'
import { fingerprints } from '../lib/store/fingerprint.ts'
import { store } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { op, pos, type Row, run, type Step } from '../pos.ts'
import type { HeldCart } from '../sale/types.ts'
import { networkIsLost } from '../shell/network.ts'
import type { StaffState } from '../stored.ts'
import { chg_item_col, on_receipt_qty_change } from './preferences.ts'

/** The fields of the settings dialog that belong to `StaffState`. */
const choices = ['sync_stock', 'item_col', 'discard_floor', 'drawer_id', 'tmp_cart_auto_clean', 'pos_lang'] as const
const receipt = ['receipt_qty', 'receipt_title0', 'receipt_title1', 'receipt_title2']

/** Another shop is chosen but not saved. The drawers in the dialog are that shop's. */
const showsOtherShop = () => ![store.get('shop_id'), ''].includes(el('setshopname').value)

const current = (): StaffState => ({
  savecartlist: JSON.stringify(store.get('savecartlist')),
  savekeyword: JSON.stringify(store.get('savekeyword')),
  warehouse_id: store.get('warehouse_id'),
  print_qty: valuesOf(receipt),
  ...valuesOf(choices),
  drawer_id: drawerChoice(),
})

/** A state as it is stored to be compared with later ones. For the held carts, which are long, fingerprints will do. */
const toCompare = (state: StaffState): StaffState => ({
  ...state,
  savecartlist: heldMarks(wholeList(state.savecartlist)).join(' '),
})

/** Shows a choice, and adds it to a list that lacks it: another screen may offer more. */
function choose(id: string, value: unknown): void {
  const field = el<HTMLSelectElement>(id)
  const text = String(value)
  if (field.options && ![...field.options].some(({ value }) => value === text)) append(field, option(text, '…'))
  field.value = text
}

function showChoices(state: Partial<StaffState>): void {
  for (const id of choices) {
    if (state[id] == null) continue
    if (id === 'drawer_id') chooseDrawer(String(state[id]))
    else choose(id, state[id])
  }
  for (const id of receipt) if (state.print_qty?.[id] != null) choose(id, state.print_qty[id])
  on_receipt_qty_change()
}

/** What staff have chosen on this page and the service doesn't have yet, by its field. */
const chosen = new Map<string, string>()

/** Remembers what staff have chosen in a field, so that settings from the service don't replace it later. */
export function keepChoice({ id, value }: HTMLInputElement): void {
  chosen.set(id, value)
  // The cash drawer of another shop counts once that shop is saved.
  if (id === 'drawer_id' && !showsOtherShop()) chooseDrawer(value)
}

/** Shows the choices that are stored on this device, until those of the service come. */
export function restore_settings(): void {
  showChoices({ ...store.get('terminal_state'), pos_lang: store.get('clang') })
  pos.change_clang_active()
  chg_item_col()
}

interface Stored extends Omit<StaffState, 'print_qty'> {
  /** Held carts, search words and receipt titles, as JSON texts. */
  bookmark: string
  keyword: string
  print_qty: string
  lang: string
}

/** A list from the service, or undefined if it is missing or can't be read. */
function listOf<Entry>(text: unknown): Entry[] | undefined {
  const list = wholeList<Entry>(text)
  return list.length || Array.isArray(parsed(text)) ? list : undefined
}

/** Keeps a copy of held carts that can't be read: at the service, the next held cart replaces them. */
function keepUnreadable(carts: string): void {
  if (store.get('unreadable_savecartlist') === carts) return
  store.set('unreadable_savecartlist', carts)
  warn(
    '你的暫存清單未能讀取，已另行保存在此裝置。請勿清除瀏覽器資料，並聯絡技術支援。',
    'Your held orders cannot be read. They are kept aside on this device: do not clear the browser’s data, and call support.',
  )
}

/**
 * Joins the service's list with this device's. What only the service has is new, unless it was removed here. What only this
 * device has was removed elsewhere if the service surely had it. Otherwise nobody can know, and it stays.
 */
function joined<Entry>(
  { saved, removed = saved }: { saved: readonly string[]; removed?: readonly string[] },
  theirs: Entry[] | undefined,
  ours: readonly Entry[],
  namesOf: (entries: readonly Entry[]) => string[] = fingerprints,
  newer = (mine: Entry, _: Entry) => mine,
) {
  if (!theirs) return ours
  const names = { theirs: namesOf(theirs), ours: namesOf(ours) }
  const isHere = (at: number) => names.ours.includes(names.theirs[at]!)
  return [
    ...theirs
      .map((entry, at) => (isHere(at) ? newer(ours[names.ours.indexOf(names.theirs[at]!)]!, entry) : entry))
      .filter((_, at) => isHere(at) || !removed.includes(names.theirs[at]!)),
    ...ours.filter((_, at) => ![...saved, ...names.theirs].includes(names.ours[at]!)),
  ]
}

/** Of two copies of a parked cart, the one whose sale went on: it is paid, or its unplaced order was taken up. */
const furtherOn = (ours: HeldCart, theirs: HeldCart): HeldCart =>
  theirs?.paid || (ours?.sent && !theirs?.sent) ? theirs : ours

/** Takes over the service's state. What is missing there, or can't be read, stays as it is here. */
function takeOver(stored: Partial<Stored>, isUnsaved: boolean): void {
  const known = store.get('terminal_state')
  const [keywords, carts] = [listOf<string>(stored.keyword), listOf<HeldCart>(stored.bookmark)]
  if (!carts && present(stored.bookmark)) keepUnreadable(stored.bookmark!)
  const words = { saved: fingerprints(wholeList(known.savekeyword)) }
  store.set('savekeyword', joined(words, keywords, store.get('savekeyword')))
  const held = { saved: namesIn(known.savecartlist), removed: removedCarts() }
  store.set('savecartlist', joined(held, carts, store.get('savecartlist'), heldNames, furtherOn))
  // Draws the held carts anew: a tap finds them by their position, and would open or delete another cart.
  pos.show_held_carts()
  const drawer = drawerChoice()
  const own = Object.fromEntries([...chosen].filter(([id, value]) => el(id).value === value))
  if (!isUnsaved) {
    // The older services keep no language: it stays as this device has it.
    if (stored.lang !== undefined) store.set('clang', stored.lang === '_en' ? '_en' : '')
    const print_qty = parsed<StaffState['print_qty']>(stored.print_qty) ?? {}
    showChoices({ ...stored, print_qty, pos_lang: store.get('clang') })
  }
  // Stored with the service's lists, not the joined ones: so what only this device has counts as a change, and is saved.
  const lists = { savekeyword: JSON.stringify(keywords || []), savecartlist: JSON.stringify(carts || []) }
  store.set('terminal_state', toCompare({ ...current(), ...(isUnsaved && known), ...lists }))
  // What staff have chosen meanwhile stays, and is saved.
  for (const [id, value] of Object.entries(own)) el(id).value = value
  if (chosen.get('drawer_id') === drawer) chooseDrawer(drawer)
  on_receipt_qty_change()
  if (own.pos_lang !== undefined) store.set('clang', own.pos_lang)
  pos.change_clang_active()
  isSeen = true
}

/**
 * Asks the service for its state. A refusal means that it has no state yet, so this device saves its own. But a short fault
 * looks the same, and saving would then delete the carts that were parked on other devices. So a refusal counts only if it
 * comes again two seconds later.
 */
async function ask(): Promise<Reply<Stored>> {
  const fields = { staffemail: store.get('my_email'), warehouse_id: store.get('warehouse_id') }
  const post = () => service.post<Stored>('download_tmp', fields, { busy: true, quiet: true })
  const first = await post()
  if (!first.refused) return first
  // Staff sell on meanwhile.
  run(stepsAfterState)
  await pause(2000)
  const second = await post()
  return second.refused && second.status !== first.status ? { status: 0, lost: true } : second
}

/** This page has seen the service's state. What an earlier page has stored of it may be outdated after a power cut. */
let isSeen = false
const maySave = () => isSeen && store.has('terminal_state')

/**
 * The service has no state, so the next save needn't ask for it first. If that save is refused, the one after it asks again,
 * since the service may only have a fault.
 */
let hasNone = false

/** Fetches the service's state, and tells how this device's compares. What was changed here isn't replaced. */
async function fetchState(): Promise<'over' | 'unknown' | 'same' | 'newer here'> {
  const now = () => JSON.stringify(toCompare(current()))
  const isSaved = () => now() === JSON.stringify(store.get('terminal_state'))
  const hadState = store.has('terminal_state')
  const isUnsaved = hadState && !isSaved()
  const isAsItWas = still(() => now() + JSON.stringify(store.get('terminal_state')))
  const reply = await ask()
  if (reply.over) return 'over'
  // If the service has had a state, a refusal is a fault.
  if (reply.lost || (reply.refused && hadState)) return 'unknown'
  if (reply.refused) {
    // A device without held carts and search words sends no state: if the service only had a fault, an empty state would
    // delete all parked carts.
    hasNone = [...store.get('savecartlist'), ...store.get('savekeyword')].length > 0
    return hasNone ? 'newer here' : 'same'
  }
  // If something was changed or saved here meanwhile, this answer is outdated.
  const isNew = isAsItWas()
  if (isNew || !maySave()) takeOver(reply, isUnsaved)
  return isSaved() && isNew ? 'same' : 'newer here'
}

async function save(): Promise<void> {
  // What this page knows is outdated, and must not replace newer data at the service.
  if (page.storesNothing) return
  setText('#upload_print_qty', t('存儲中...', 'Saving...'))
  const found = maySave() || hasNone ? 'same' : await fetchState()
  hasNone = false
  const state = current()
  const reply = ['over', 'unknown'].includes(found)
    ? undefined
    : await service.post('upload_tmp', { staffemail: store.get('my_email'), ...state }, { quiet: true })
  setText('#upload_print_qty', t('存儲', 'Save'))
  if (reply?.ok) {
    store.set('terminal_state', toCompare(state))
    isSeen = true
    chosen.clear()
    chg_item_col()
  } else if (found === 'unknown' || (reply && !reply.over)) {
    const en = 'The latest settings and held orders may be on this device only'
    toast.error(t('最新的設置和暫存清單可能只保存在此裝置', en), 4000)
  }
}

/**
 * Saves the settings, search words and held carts for the staff member's other devices. What the service has and this page
 * hasn't seen is never overwritten. One save waits for the other: if the older one arrived last, it would bring back carts that
 * were sold.
 */
export const upload_tmp = (): Promise<void> => inTurn(save, 'settings')

/** How the start goes on, once the state has come or has failed to come. */
const stepsAfterState: readonly Step[] = [
  op.show_keywords,
  op.mark_held_carts,
  () => show('.pos_lang_area', settings.languageChoiceStores.includes(store.get('store_id'))),
  () => show('.admin_area', !['7', '8'].includes(store.get('role_id'))),
  op.show_payment_methods,
  chg_item_col,
  op.updateAmount,
]

/** Fetches the staff member's settings from the service. If that fails, the till starts all the same. */
export async function download_tmp(): Promise<void> {
  // Empty until the prices tell how many gift sets the cart earns.
  store.set('discount_product_list', {})
  const { value: rounding } = el('discard_floor')
  const state = await fetchState().catch((error): 'unknown' => {
    console.error('The state could not be taken over', error)
    return 'unknown'
  })
  const saved = state === 'newer here' && pos.upload_tmp()
  run(stepsAfterState)
  // If the catalogue came before these settings, the goods in the cart were priced with the old rounding.
  if (el('discard_floor').value !== rounding) pos.update_cart()
  await saved
  // If the service has neither given a state nor taken one, something is wrong with it.
  const isLacking = state === 'unknown' || (saved && !store.has('terminal_state'))
  if (!isLacking || page.leaving) return
  if (networkIsLost()) return pos.start_without_service()
  const question = t(
    '未能取得你的設置和暫存清單，現以本機的資料繼續。是否再試一次？',
    'Your settings and held orders could not be loaded. Those on this device are used for now. Try again?',
  )
  if (await agreed(question)) await pos.download_tmp()
}

export const staffStateRows: Row[] = [
  ['input change', [...choices, ...receipt].map((id) => `#${id}`).join(', '), keepChoice],
  ['change', '#drawer_id', () => !showsOtherShop() && pos.upload_tmp()],
  ['click', '#upload_print_qty', op.upload_tmp],
  ['change', '#sync_stock, #item_col, #discard_floor, #tmp_cart_auto_clean', op.upload_tmp],
]
