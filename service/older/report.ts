import type { Answer, Call } from '../command.ts'
import { commands } from '../commands.ts'
import { drawer, pick } from './older.ts'

/** A report as it was before the sixth generation: it names a way to pay by its picture alone. */
export function report(call: Call): Answer {
  const fields = { getall: '0', ...call.fields, drawer_id: drawer(call) }
  const { offpay, ...answer } = commands.getreport2!.run({ ...call, fields })
  const methods = Object.entries((offpay ?? {}) as Record<string, { total: string; list: object[] }>)
  const told = methods.map(([key, { total, list }]) => {
    const entries = list.map((entry) => pick('oid order_id order_total remark', entry))
    return [key, { total, list: entries }]
  })
  return {
    ...pick('totalprice total_offline_payment_list', answer),
    offpay: Object.fromEntries(told),
    status: answer.status,
  }
}
