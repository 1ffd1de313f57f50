export { get_drawer } from './drawer.ts'
export { repeat_report } from './report.ts'
