export { color } from './color'
export { size } from './size'
export { zIndexLevel } from './zIndexLevel'
