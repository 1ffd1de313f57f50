export { change_clang_active } from './language.ts'
export { setshopselect, setstaffsale } from './shop-choice.ts'
export { download_tmp, restore_settings, upload_tmp } from './staff-state.ts'
