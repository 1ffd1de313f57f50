export { connect_terminal, show_payment_result, voucher_payment } from './payment.ts'
