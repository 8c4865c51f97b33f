export type ThingKind = 'image' | 'video' | 'web' | 'text'

/** How a placed text looks. `fontSize` is in pixels of a page. */
export interface ThingStyle {
  foreColor?: string
  backColor?: string
  fontSize?: number
}

/** What is to be placed: the path of a picture or film, the address of a web page, or a text. */
export interface Content {
  content: string
  style?: ThingStyle
}

/** Something that stands in the camera's picture, and where on earth that is. */
export interface Thing extends Content {
  id: string
  kind: ThingKind
  lon: number
  lat: number
  /** Metres from the ground to its middle. */
  height: number
  /** Degrees, clockwise from north, to which it turns its face. */
  heading: number
}
