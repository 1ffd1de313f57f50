export { check_return, tick_returned } from './returns.ts'
