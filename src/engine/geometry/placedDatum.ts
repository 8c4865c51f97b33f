/** Where old datums lie, for texts that only name them: a map would show their data some hundred metres off. */

/** From the datum to WGS 84, as TOWGS84 says it: metres, seconds and millionths. */
const places: [names: RegExp, shift: string][] = [
  [/hauptdreiecksnetz/i, '598.1,73.7,418.2,0.202,0.045,-2.455,6.7'],
  [/ggrs_1987/i, '-199.87,74.79,246.62,0,0,0,0'],
  [/bel[gc]e_1972/i, '-106.8686,52.2978,-103.7239,0.3366,-0.457,1.8422,-1.2747'],
  [/unified_trigonometrical_cadastral/i, '589,76,480,0,0,0,0'],
  [/^(d_)?ntf|nouvelle_triangulation_francaise/i, '-168,-60,320,0,0,0,0'],
  [/monte_mario/i, '-104.1,-49.1,-9.9,0.971,-2.917,0.714,-11.68'],
  [/european_(datum_)?1950/i, '-87,-98,-121,0,0,0,0'],
  [/^(d_)?kkj|kartastokoordinaattijarjestelma/i, '-96.062,-82.428,-121.753,4.801,0.345,-1.376,1.496'],
  [/pulkovo_1942/i, '25,-141,-78.5,0,0.35,0.736,0'],
  [/hungarian_(datum_)?1972/i, '52.17,-71.82,-14.9,0,0,0,0'],
  [/hong_kong_1980/i, '-162.619,-276.959,-161.764,0.067753,-2.243648,-1.158828,-1.094246'],
  [/^(d_)?tokyo$/i, '-146.414,507.337,680.507,0,0,0,0'],
  [/south_american_(datum_)?1969/i, '-57,1,-41,0,0,0,0'],
  [/provisional_s(outh)?_american_(datum_)?1956/i, '-288,175,-376,0,0,0,0'],
]

const datum = /DATUM\s*\[\s*"([^"]*)"\s*,\s*SPHEROID\s*\[(?:[^[\]]|\[[^\]]*\])*\]/i

/** A well-known text that also says where its datum lies, if that is known. */
export function withPlacedDatum(text: string): string {
  const [start, name] = datum.exec(text) ?? []
  const place = name && places.find(([names]) => names.test(name))
  return place && !/TOWGS84/i.test(text) ? text.replace(start!, `${start},TOWGS84[${place[1]}]`) : text
}
