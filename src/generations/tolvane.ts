import { lockers } from '../lockers/screen.ts'
import { start } from '../pos.ts'
import { place } from './place.ts'

/** The lockers are the same for every screen, and so is their service. Staff stay signed in to their own sales screen. */
start({ ...lockers, mark: place.mark, pages: place.pages })
