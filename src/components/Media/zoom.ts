export interface Size {
  width: number
  height: number
}

/** How a picture lies on its page: its scale, and how far its middle is from that of the page. */
export interface Zoom {
  scale: number
  x: number
  y: number
}

const LEAST = 0.5
const MOST = 3

/** The size at which a picture shows whole: never above its own, unless it is to fill the page. */
export function fitted(picture: Size, page: Size, fills = false): Size {
  const most = fills ? Number.POSITIVE_INFINITY : 1
  const scale = Math.min(most, page.width / picture.width, page.height / picture.height)
  return { width: picture.width * scale, height: picture.height * scale }
}

/** Keeps a picture in sight: one that is larger than the page covers it, a smaller one lies in its middle. */
export function heldZoom({ scale, x, y }: Zoom, picture: Size, page: Size): Zoom {
  const hold = (distance: number, long: number, room: number) => {
    const spare = Math.max(0, (long * scale - room) / 2)
    return Math.max(-spare, Math.min(distance, spare))
  }
  return {
    scale,
    x: hold(x, picture.width, page.width),
    y: hold(y, picture.height, page.height),
  }
}

/** Scales a picture around a place of the page, which is counted from its middle. */
export function zoomedAt(zoom: Zoom, factor: number, place: { x: number; y: number }): Zoom {
  const scale = Math.max(LEAST, Math.min(MOST, zoom.scale * factor))
  const change = scale / zoom.scale
  return { scale, x: place.x + (zoom.x - place.x) * change, y: place.y + (zoom.y - place.y) * change }
}

/** The page that a pager shows after it was moved so far. */
export const pageAt = (offset: number, width: number, count: number) =>
  width > 0 ? Math.max(0, Math.min(Math.round(offset / width), count - 1)) : 0
