/*
 * Answers requests about members: looking them up, signing them up, switching their points plan
 * and confirming them by a code. The handlers find a member in `shop.kept.members` and change that
 * object in place, so later requests see the change. Confirming takes two calls in order:
 * `conn_tel` marks the member as `mailed`, and `chkuserfn` accepts the code only while that mark
 * is there.
 */
import { type Commands, command, text } from '../command.ts'
import { allOrders, standing } from '../orders/order-book.ts'
import type { Shop } from '../shop.ts'
import { codeSentTo, findByPhone, findMember, levels, type Member, memberOfId } from './members.ts'

/** The entries that the service adds to a member's menu. */
const menu = `<a id="conn_tel" class="clang_text" data-lang="綁定電話" data-lang_en="Bind a phone">綁定電話</a>
<a class="use_lv_off clang_text" data-item_type="0" data-lang="使用會員折扣" data-lang_en="Use the member discount">使用會員折扣</a>`

const shown = (shop: Shop, member: Member) => {
  const { name, off } = levels[member.level]
  // Takes the orders of the whole shop that stand at 'H'; the count in the answer then narrows
  // them to this member.
  const waiting = allOrders(shop).filter((order) => standing(order).ship_status === 'H')
  return {
    user_id: member.id,
    info_name: member.name,
    email: member.email,
    username: member.tel,
    info_tel: member.tel,
    lv_name: name,
    lv_off0: off[0],
    lv_off1: off[1],
    lv_off2: off[2],
    lv_off3: off[3],
    now_pt: member.points,
    total_sum: member.credit.toFixed(2),
    total_vela_order: waiting.filter(({ fields }) => fields.mem_id === member.id).length,
    set_pt: 1,
    pt_save_type: 1,
    pt_auto_save: member.plan ? 1 : 0,
    viewhtml: menu,
  }
}

export const members: Commands = {
  nqrc_myid: command('txtToken search', ({ fields, shop }) => {
    const member = findMember(shop, fields.search)
    return member ? { status: 300, ...shown(shop, member) } : { status: 900 }
  }),

  member_search: command('txtToken search', ({ fields, shop }) => {
    // A blank search gives an empty string, which the filter below treats as no match. Without
    // that check it would match everybody, since each string includes the empty one.
    const wanted = text(fields.search).trim().toLowerCase()
    const result = shop.kept.members
      .filter(
        ({ name, tel, email }) => wanted && [name, tel, email].some((part) => part.toLowerCase().includes(wanted)),
      )
      .slice(0, 30)
      .map(({ id, name, tel, email }) => ({ id, show_text: [name, tel, email].filter(Boolean).join(' / '), tel }))
    return { status: 300, result }
  }),

  pt_auto_save_add: command('getToken txtToken clang user_id type', ({ fields, shop }) => {
    const member = memberOfId(shop, fields.user_id)
    // Only the strings '0' and '1' pass, so a missing or odd type can't silently switch the plan
    // off.
    if (!member || !['0', '1'].includes(text(fields.type))) return { status: 400 }
    member.plan = fields.type === '1'
    return { status: 300 }
  }),

  add_member: command(
    'txtToken clang add_member_action user_name user_name1 user_address bir_day bir_month bir_year user_sex user_pt user_remark tel_area tel_no user_mail',
    ({ fields, shop }) => {
      const { user_mail, tel_area, tel_no, user_name, user_name1, user_pt, user_remark } = fields as Record<
        string,
        string
      >
      if (!user_mail && !tel_no) return { status: 400 }
      // The e-mail is compared without regard to case, but a phone counts as taken only together
      // with its area code, so the same number may exist under 853 and 852.
      if ((user_mail && findMember(shop, user_mail)) || findByPhone(shop, tel_area, tel_no)) return { status: 400 }
      // One more than the highest id: with 512 as the highest, the new member gets 513 and the
      // code `ctoken513`. Ids must stay numeric, because a single other one would turn the result
      // into NaN.
      const id = String(Math.max(...shop.kept.members.map((member) => Number(member.id))) + 1)
      shop.kept.members.push({
        id,
        name: `${user_name}${user_name1}`,
        email: user_mail!,
        area: tel_area!,
        tel: tel_no!,
        level: 'none',
        points: Number(user_pt) || 0,
        credit: 0,
        plan: false,
        code: `ctoken${id}`,
        remark: user_remark!,
      })
      return { status: 300 }
    },
  ),

  conn_tel: command('mem_id txtToken', ({ fields, shop }) => {
    const member = memberOfId(shop, fields.mem_id)
    if (!member?.email) return { status: 400 }
    member.mailed = true
    return { status: 200 }
  }),

  chkuserfn: command('mem_id txtToken randcode', ({ fields, shop }) => {
    const member = memberOfId(shop, fields.mem_id)
    // Member 128 has to send '0128'. A wrong code leaves the mark in place, so another try is
    // possible.
    if (!member?.mailed || fields.randcode !== codeSentTo(member)) return { status: 400 }
    // Uses up the code: the same request sent again is refused.
    delete member.mailed
    return { status: 300 }
  }),
}
