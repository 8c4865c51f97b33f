import { Fragment } from 'react'

/** A text whose lines may also end at these places. For whoever looks for it or copies it, its letters stay as they are. */
export const breakable = (text: string, places: RegExp) =>
  text.split(places).map((part, place) => (
    <Fragment key={place}>
      {place > 0 && <wbr />}
      {part}
    </Fragment>
  ))
