import { append, html } from '../../lib/page/html.ts'
import { all } from '../../lib/page/page.ts'
import { both, t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import { encode, type Fields, type Reply, service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { sale } from '../../sale/sale.ts'

/** Texts by the orders that they are about. */
type Texts = Record<string, string>

interface Mails {
  /** The shop's own copy. */
  mail_to: Texts
  mail_subject: Texts
  mail_msg: Texts
  /** The customer's copy. */
  mail_toc: Texts
  mail_subjectc: Texts
  mail_msgc: Texts
}

/** Adds a field for an address that gets a copy of the order, below the phone to call. */
export function offerMail(): void {
  for (const body of all('#shiptelarea .body')) {
    const name = both('將訂單電郵至', 'Mail the order to')
    append(
      body,
      html`<label class="field"><span>${name}</span><input class="form-control" id="inputemail" type="email"></label>`,
    )
  }
}

let typed: { setrand?: unknown; address?: string } = {}

/** Keeps the typed address for this order: when the answer comes, the next sale may have begun. */
export function keepTypedAddress({ setrand }: Fields): void {
  typed = { setrand, address: sale.mailTo }
}

/** This request has no sign-in, and its answer can't be read here: staff only learn if it didn't get through. */
async function send(to = '', subject = '', msg = ''): Promise<void> {
  const todo = 'velasendmail'
  const body = encode({ to, subject, msg, todo, from: store.get('store_name') })
  const lost = () => toast.error(t(`訂單電郵未能發送至 ${to}`, `The order could not be mailed to ${to}`), 6000)
  await fetch(service.address(todo, {}), { method: 'POST', body, mode: 'no-cors' }).catch(lost)
}

/** The service composes what is to be mailed about an order, and leaves it to the screen to have it sent. */
export function sendMails(reply: Reply, { setrand, mem_email }: Fields): void {
  const { mail_to = {}, mail_subject, mail_msg, mail_toc, mail_subjectc, mail_msgc } = reply as Partial<Mails>
  const address = typed.setrand === setrand ? typed.address : ''
  for (const order in mail_to) {
    for (const to of new Set([mem_email && mail_toc?.[order], address]))
      if (to) send(String(to), mail_subjectc?.[order], mail_msgc?.[order])
    send(mail_to[order], mail_subject?.[order], mail_msg?.[order])
  }
}
