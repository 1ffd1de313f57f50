export { get_drawer } from './drawer.ts'
