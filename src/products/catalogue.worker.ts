/*
 * Hands `arrange` to `serveCatalogue`, to prepare the long lists off the page's thread.
 */
import { arrange } from './catalogue.ts'
import { serveCatalogue } from './serve-catalogue.ts'

serveCatalogue(arrange)
