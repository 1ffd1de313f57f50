/*
 * Serves the catalogue from a worker, arranged by `arrangeStyles`.
 */
import { serveCatalogue } from '../../products/serve-catalogue.ts'
import { arrangeStyles } from './catalogue.ts'

serveCatalogue((answer) => arrangeStyles(answer))
