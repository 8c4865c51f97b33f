/**
 * Numbers three kinds of symbol from 0, so MARKER is falsy.
 */
export const SymbolType = { MARKER: 0, LINE: 1, FILL: 2 } as const
