export { check_return } from './returns.ts'
