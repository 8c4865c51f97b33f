/** Id of the marker that stands for a place somebody picked or searched. */
export const pinSymbol = 101
