/*
 * Lists frames in the page's logs, each with its direction, and sends a command that staff type to
 * the terminal's line as it stands.
 */
import { append, html } from '../lib/page/html.ts'
import { all, el } from '../lib/page/page.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import type { Row } from '../pos.ts'
import { line } from './line.ts'
import type { Direction } from './link.ts'
import { tell } from './tell.ts'

const names: Record<Direction, Words> = {
  sent: ['發送', 'Sent'],
  received: ['接收', 'Received'],
  acknowledged: ['確認', 'Confirmed'],
}

/** Shows each frame in the settings, for support by phone. */
export function logFrame(direction: Direction, frame: string): void {
  for (const log of all('.macaupass_output_log')) {
    append(log, html`<p class="${direction}">${both(...names[direction])}: ${frame}</p>`)
    // The frames of a whole day would slow the page down.
    while (log.children.length > 200) log.firstElementChild!.remove()
    // This comes after the trimming, which changes the height, so that the newest frame at the
    // bottom stays in view.
    log.scrollTop = log.scrollHeight
  }
}

async function sendTyped(): Promise<void> {
  const field = el('macaupass_command')
  try {
    await line.send(field.value)
    // Reached only once the send has succeeded; after a failure the command stays in the field.
    field.value = ''
  } catch (error) {
    tell(`${t('未能送出。', 'This could not be sent.')}\nError writing to serial device: ${(error as Error).message}`)
  }
}

export const logRows: Row[] = [['click', '#macaupass_command_sent', sendTyped]]
