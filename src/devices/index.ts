export { VelaStarprnt } from './star/printer.ts'
