export { get_drawer } from './drawer.ts'
export { on_reportlist_click, repeat_report } from './report.ts'
