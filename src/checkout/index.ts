export { show_payment_methods } from './payment-methods.ts'
