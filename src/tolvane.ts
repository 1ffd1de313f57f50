/*
 * Starts the program with the lockers screen.
 */
import { lockers } from './lockers/screen.ts'
import { start } from './pos.ts'

start(lockers)
