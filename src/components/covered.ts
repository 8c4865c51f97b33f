const length = (name: string) => `var(--covered-${name}, 0px)` as unknown as number

/**
 * How much the device's own bars, and a keyboard that lies over the page, cover of the screen at each edge. For what has the
 * whole screen: pages end before them. The toolkit hands these on, though its types know numbers alone.
 */
export const covered = {
  top: length('top'),
  right: length('right'),
  bottom: length('bottom'),
  left: length('left'),
}
