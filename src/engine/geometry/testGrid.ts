/** In metres of the web's system. */
export const degree = 20037508.342789244 / 180

/** A national grid, which goes on where other systems have the edge of the world. */
export const newZealand = {
  name: 'NZGD2000 / New Zealand Transverse Mercator 2000',
  definition:
    '+proj=tmerc +lat_0=0 +lon_0=173 +k=0.9996 +x_0=1600000 +y_0=10000000 +ellps=GRS80 +towgs84=0,0,0 +units=m +no_defs',
}
