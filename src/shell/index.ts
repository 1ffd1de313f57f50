export { checkConnection, watch_network } from './network.ts'
export { getplatform, leave_main_site, remove_idle_controls, setdev, show_cached_tiles } from './platform.ts'
export { show_staff, show_version } from './start-up.ts'
