/*
 * Joins the rows for preferences, shop choice and staff state into one new array.
 */
import type { Row } from '../pos.ts'
import { preferencesRows } from './preferences.ts'
import { shopChoiceRows } from './shop-choice.ts'
import { staffStateRows } from './staff-state.ts'

export const settingsHandlers: Row[] = [...preferencesRows, ...shopChoiceRows, ...staffStateRows]
