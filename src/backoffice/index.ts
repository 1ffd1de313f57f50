export { get_drawer } from './drawer.ts'
export { on_reportlist_click, repeat_report, show_paid_back } from './report.ts'
