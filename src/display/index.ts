export { publish_to_display } from './publish.ts'
export { watch_second_screen } from './second-screen.ts'
