export { sell_in_one_tab } from './one-tab.ts'
export { register_push } from './push.ts'
export {
  chk_mytoken,
  gologin,
  guard_page,
  replaced_login,
  send_to_lockers,
  show_role,
} from './session.ts'
