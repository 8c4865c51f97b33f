import { platform } from '@/platform/platform'

/**
 * For whatever isn't a count: it may be negative or have decimals. The number keyboards of an iPhone have no minus, and in
 * many countries a comma in place of the point; its full one has all.
 */
export const numberKeyboard = platform.os === 'ios' ? 'numbers-and-punctuation' : 'decimal-pad'
