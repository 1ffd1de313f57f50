import { isEnter, pos, type Row } from '../pos.ts'

export const loginHandlers: Row[] = [
  ['keyup', '#email, #password', (_, event) => isEnter(event) && pos.dologinpos()],
  ['click', '#login_btn', 'dologinpos'],
]

export const shellHandlers: Row[] = [['click', 'body', 'on_div_click']]
