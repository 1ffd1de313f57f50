import { refusal } from '../lib/change.ts'
import { dialog } from '../lib/dialog.ts'
import { type Fields, type Reply, service } from '../lib/service.ts'
import { t } from '../lib/texts.ts'

/** Asks what there is to choose from before a product can be added. Without an answer that helps, the user is told. */
export async function askForChoices<Own extends { vela_product_list: object }>(
  todo: string,
  fields: Fields,
  busy: string | true = true,
) {
  const reply: Reply<Own> = await service.post<Own>(todo, fields, { busy, latest: true })
  if (reply.ok && reply.vela_product_list) return reply as unknown as Own
  const text = t('未能讀取商品的選項，請再試一次。', 'The choices could not be read. Please try again.')
  if (reply.status) dialog.alert(refusal(reply, text))
  return undefined
}
