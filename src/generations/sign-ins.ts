import type { service } from '../lib/service/service.ts'

/** The older services name the ways to pay in one text, or none, and no pictures of them. */
const waysInOneText = (reply: { payout_way?: unknown }): object => ({
  ...reply,
  payout_way: Object.fromEntries(
    String(reply.payout_way ?? '')
      .split(',')
      .filter(Boolean)
      .map((way) => [way, '']),
  ),
})

/** The first service tells what each line earns, so points are counted by line. */
const pointsOnLines = (reply: object): object => ({ ...reply, set_pt: 1, save_pt: 1 })

/** How an older sales screen reads the answer to a sign-in, where its service has other words. */
export const signIns: Record<string, typeof service.read> = {
  index_v5: waysInOneText,
  index_v4: waysInOneText,
  index_v401: waysInOneText,
  index_v402: waysInOneText,
  xindex_v4_ios: waysInOneText,
  index_v2: waysInOneText,
  index_v1: pointsOnLines,
}
