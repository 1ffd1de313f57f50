/*
 * Draws the messages between the shop and a customer, and sends a new one about the order on the
 * screen. A click on `#sendsms` checks the text, and `act` sends it with the picture field and the
 * sender's id. The callback then closes the dialog and reports success. `thread` is read at each
 * drawing, so it has to be set before `showMessages` runs.
 */
import { settings } from '../../installation.ts'
import { present } from '../../lib/lists.ts'
import { type Html, html, lines, put } from '../../lib/page/html.ts'
import { modal } from '../../lib/page/modal.ts'
import { el } from '../../lib/page/page.ts'
import { t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import { store } from '../../lib/store/store.ts'
import type { Row } from '../../pos.ts'
import { act } from '../action.ts'
import type { OrderMessage } from '../order.ts'
import { shownOrder } from './shown-order.ts'

/** On some older sales screens, the shop's messages stand on the right. */
export const thread = { shopOnRight: false }

/**
 * Comparing two booleans lets one flag mirror the whole thread. With `shopOnRight` false, a
 * message from 'store' gives true === false and gets no class, while a customer's gives false ===
 * false and goes right.
 */
const bubble = ({ send_date, sms_text, sender, staff_name, sms_img }: OrderMessage): Html =>
  html`<li class="${(sender === 'store') === thread.shopOnRight && 'right'}">
    <small class="soft num">${send_date}</small>
    <p>${lines(sms_text ?? '')}</p>
    ${present(staff_name) && html`<small class="soft writer">by - ${staff_name}</small>`}
    ${present(sms_img) && html`<img src="${settings.path_sms_photo}${sms_img}" alt="">`}
  </li>`

export const showMessages = (messages: readonly OrderMessage[]): void =>
  put(el('smscontent'), html`${messages.map(bubble)}`)

/** Writes to the customer about the order on the screen. */
export async function on_sendsms_click(): Promise<void> {
  const order = shownOrder()
  const text = el('msgtext').value
  if (!order) return
  // The trimmed text serves only this check; what is sent keeps its outer spaces and line breaks,
  // the latter as `<br/>`.
  if (!text.trim()) return toast.error(t('錯誤! 請輸入信息內容', 'Error! Please enter content '), 2000)
  const fields = {
    sms_text: text.replace(/\r?\n/g, '<br/>'),
    sms_img: el('photos_ico').value,
    my_id: store.get('my_id'),
  }
  await act('update_sd_to_cus', { order_id: order.id, ...fields }, () => {
    modal.close('msgtextModal')
    const [zh, en] = ['沒有留下電話或電郵的客戶不會收到。', 'Clients who left no phone and no email do not get it.']
    toast.success(t(`成功! 信息已發送至客戶! ${zh}`, `Success! Message sent to client! ${en}`), 6000)
  })
}

export const messagesRows: Row[] = [['click', '#sendsms', on_sendsms_click]]
