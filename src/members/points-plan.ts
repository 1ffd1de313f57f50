/*
 * Lets a member join or leave the points plan: a click asks staff first, then the request goes
 * out, and a toast or an explanation follows. The type, 1 or 0, picks the texts in `steps` and is
 * also sent to the service.
 */
import { sure } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import type { Row } from '../pos.ts'

/** Joining the points plan (1) and leaving it (0): the question before, and the message after. */
const steps = {
  1: [
    ['你是否確認會員加入積分計劃？', 'Have you confirmed that you are a member of the points program?'],
    ['會員已成功加入積分計劃!', 'Member has successfully joined the points program!'],
  ],
  0: [
    ['你是否確認取消會員積分計劃？', 'Are you sure to cancel the membership points program?'],
    ['會員已取消積分計劃!', 'The member has canceled the points program!'],
  ],
} as const

/**
 * Posts without asking, so a caller that needs consent must get it first. Without a type, the
 * member joins.
 */
export async function pt_auto_save_add(user_id: string, type: 0 | 1 = 1): Promise<void> {
  const [, [zh, en]] = steps[type]
  const reply = await service.post('pt_auto_save_add', { clang: '', user_id, type })
  // Returning here keeps the success toast from following a failed request.
  if (!reply.ok) return explain(reply)
  toast.success(t(zh, en), 1000)
}

async function ask_points_plan(user_id: string, type: 0 | 1): Promise<void> {
  const [[zh, en]] = steps[type]
  if (await sure(zh, en)) pt_auto_save_add(user_id, type)
}

export const pointsPlanRows: Row[] = [
  ['click', '.pt_auto_save_add', ({ dataset }) => ask_points_plan(dataset.user_id!, 1)],
  ['click', '.pt_auto_save_cancel', ({ dataset }) => ask_points_plan(dataset.user_id!, 0)],
]
