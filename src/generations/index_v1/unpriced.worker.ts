/*
 * Serves the catalogue from a worker, arranged without the service's prices.
 */
import { serveCatalogue } from '../../products/serve-catalogue.ts'
import { arrange_catalogue } from './catalogue.ts'

serveCatalogue(arrange_catalogue)
