import { correct } from '../input/typing.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el, setText, show } from '../lib/page/page.ts'
import { agreed, agreedAllTheSame } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { pleaseWait, tellSuccess } from '../lib/service/change.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import type { Row } from '../pos.ts'

const phoneLengths: Record<string, number> = { 853: 8, 852: 8, 86: 11 }

interface Identity {
  tel_area: string
  tel_no: string
  user_mail: string
}

/** Checks the form for a new member. Every shop takes an email address, and some take a phone number instead. */
export function checkMember(
  { tel_area, tel_no, user_mail }: Identity,
  byPhone: boolean,
): { wrong?: 'tel_no_mem' | 'user_mail'; goesOn: boolean } {
  if (!byPhone || !tel_no) return user_mail ? { goesOn: true } : { wrong: 'user_mail', goesOn: false }
  const fits = tel_no.length === phoneLengths[tel_area] && (tel_area !== '853' || tel_no.startsWith('6'))
  // An unusual Macau number gets a warning, but can be sent: it may be real.
  return fits ? { goesOn: true } : { wrong: 'tel_no_mem', goesOn: tel_area === '853' }
}

function complain(field?: string, message = ''): void {
  for (const marked of all('#add_member_modal .shipping_area_red')) marked.classList.remove('shipping_area_red')
  if (field) el(field).classList.add('shipping_area_red')
  setText('.add_member_errmsg', message)
  show('.add_member_errmsg_area', !!message)
  if (field) correct(el(field))
  if (message) all('.add_member_errmsg_area')[0]?.scrollIntoView({ block: 'nearest' })
}

/** The fields of the request, with those of the form. */
const form = {
  add_member_action: 'add_member_action',
  user_name: 'user_name_mem',
  user_name1: 'user_name1_mem',
  user_address: 'user_address_mem',
  bir_day: 'bir_day_mem',
  bir_month: 'bir_month_mem',
  bir_year: 'bir_year_mem',
  user_sex: 'user_sex_mem',
  user_pt: 'user_pt_mem',
  user_remark: 'user_remark_mem',
  tel_area: 'tel_area_mem',
  tel_no: 'tel_no_mem',
  user_mail: 'user_mail',
}

/** Registers a member. The sale stays as it is; to add the new member, staff search for it. */
async function add_member(): Promise<void> {
  const fields = Object.fromEntries(Object.entries(form).map(([name, id]) => [name, el(id).value])) as Record<
    keyof typeof form,
    string
  >
  const byPhone = store.get('sms_signup') === '1'
  const { wrong, goesOn } = checkMember(fields, byPhone)
  const messages = {
    tel_no_mem: t('電話格式錯誤', 'Phone format error'),
    user_mail: t('請輸入電郵', 'Please enter email'),
  }
  const message = wrong && messages[wrong]
  complain(wrong, message)
  if (!goesOn) return
  if (byPhone && !fields.tel_no) fields.tel_area = ''

  const name = fields.user_name + fields.user_name1
  const question = t(`我確認新增「${name}」會員?`, `Add the member "${name}"?`)
  const ask = message ? agreedAllTheSame : agreed
  if (!(await ask([message, question].filter(Boolean).join('\n'), t('您是否要新增?', 'Do you want to add?')))) return
  const exists = t('重複註冊(已存在)', 'Duplicate registration (exists)')
  const { ok, refused, lost, reason } = await service.post(
    'add_member',
    { clang: '', ...fields },
    { busy: pleaseWait(), otherwise: exists },
  )
  // Staff look whether the member exists. If not, they send the form again.
  if (lost) modal.close('add_member_modal', 'unanswered')
  if (ok) {
    modal.close('add_member_modal')
    tellSuccess()
  } else if (refused) {
    toast.error(t('錯誤!', 'Error '), 1000)
    // The service refuses for other reasons, too.
    complain(undefined, reason === exists ? exists : `${exists}${t('，或：', ', or: ')}${reason}`)
  }
}

export const newMemberRows: Row[] = [['click', '#add_member_btn', add_member]]
