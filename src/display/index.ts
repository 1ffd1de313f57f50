export { watch_second_screen } from './second-screen.ts'
