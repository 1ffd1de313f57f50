import { alone } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { fillPair } from '../lib/page/fields.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { mention } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { priceList } from '../sale/price-list.ts'

/** The dialog keeps the last quantity: staff label the products of a delivery one after another. */
export function on_print_label_click(icon: HTMLElement): void {
  for (const button of all('.print_label_btn')) Object.assign(button.dataset, icon.dataset)
  modal.open('print_label-modal')
}

/** The label shows the price of the price list in use; type 5 is the plain label, 7 the one with the quantity prices. */
export function printChosenLabel({ dataset }: HTMLElement, type = dataset.print_type): void {
  const list = priceList() || '0'
  print_label(dataset.stock_id!, dataset[`super_price${list}`]!, type!)
}

async function print(stock_id: string, super_price: string, print_type: string): Promise<void> {
  dialog.showIndicator()
  const fields = {
    clang: '',
    staff_email: store.get('my_email'),
    warehouse_id: store.get('warehouse_id'),
    super_price,
    print_type,
    stock_id,
    label_qty: el('print_label_qty').value,
  }
  const otherwise = t('請檢查數量，例如 1、2 或 10', 'Please check the quantity, for example 1, 2 or 10')
  const reply = await service.post<{ text: string }>('print_label_code_local', fields, { otherwise })
  const failure = reply.ok && (await pos.jspm_print(reply.text ?? '', 1))
  dialog.hideIndicator()
  if (failure) toast.error(failure, 3000)
  else if (reply.ok) modal.close('print_label-modal')
  else mention(reply)
}

/** Prints labels of a stock record, once however often staff tap. The dialog stays open until they are printed. */
export const print_label = (...label: Parameters<typeof print>): Promise<void> => alone(() => print(...label), 'labels')

export const labelRows: Row[] = [
  ['click', '.print_label', on_print_label_click],
  ['click', '#print_label_btn', (button) => printChosenLabel(button)],
  ['Enter', '#print_label_qty, #print_label_qtys', () => el('print_label_btn').click()],
  ['click', '#print_label_wholesale_btn', (button) => printChosenLabel(button, '7')],
  ['input change', '#print_label_qty, #print_label_qtys', ({ value }) => fillPair('print_label_qty', value)],
]
