export { dologinpos, forward_signed_in, init_role } from './login.ts'
export { getplatform, setdev } from './platform.ts'
export { chk_mytoken, gologin, guard_page, on_div_click, replaced_login } from './session.ts'
