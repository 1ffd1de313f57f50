import { dialog } from './dialog.ts'
import { t } from './texts.ts'

/** Asks before something that can't be taken back. */
export const sure = (zh: string, en: string): boolean => dialog.confirm(t(zh, en), t('請注意', 'Notice'))
