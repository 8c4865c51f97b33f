import { isPlaced, projectionIn } from '../crs'
import type { CoordinateSystem } from '../types'
import type { ListedSystem } from './Systems'

/** What pages tell about the system of a dataset. Without a name nobody knows where its data lie. */
export interface SystemFacts {
  coordName: string
  /** A length in tenths of a millimetre; for angles 10^9 and the angle in units of 10^-8 radian. */
  coordUnit: number
  geoDatumName: string
  geoSpheroid: string
  /** The EPSG code, or the text of a system that has none. */
  priCoordSysType: number | string
}

const degree = 1_001_745_329

/** Those that most systems have, by the names that proj texts give them. */
const spheroids: Record<string, string> = {
  GRS80: 'GRS 1980',
  WGS84: 'WGS 84',
  WGS72: 'WGS 72',
  krass: 'Krassowsky 1940',
  intl: 'International 1924',
  clrk66: 'Clarke 1866',
  clrk80ign: 'Clarke 1880 (IGN)',
  bessel: 'Bessel 1841',
  bess_nam: 'Bessel Namibia',
  airy: 'Airy 1830',
  mod_airy: 'Airy Modified 1849',
  GSK2011: 'GSK-2011',
  aust_SA: 'Australian National',
  IAU76: 'IAG 1975',
  evrst30: 'Everest 1830',
  evrst48: 'Everest 1830 (1948)',
  evrstSS: 'Everest 1830 (Sabah and Sarawak)',
  helmert: 'Helmert 1906',
}

export function describeSystem(crs: CoordinateSystem, listed: ListedSystem | undefined): SystemFacts {
  const { name, code, definition, original = '' } = crs
  if (!isPlaced(crs))
    return { coordName: '', coordUnit: 0, geoDatumName: '', geoSpheroid: '', priCoordSysType: '' }
  const { projName, to_meter: unit = 1, a, rf } = projectionIn(definition)
  const named = (part: string) => new RegExp(`\\b${part}\\s*\\[\\s*"([^"]*)"`, 'i').exec(original)?.[1]
  const key = /\+(?:ellps|datum)=(\w+)/.exec(definition)?.[1] ?? ''
  return {
    coordName: name,
    coordUnit: projName === 'longlat' ? degree : Math.round(unit * 10_000),
    geoDatumName: named('DATUM') ?? listed?.datum ?? '',
    geoSpheroid: named('(?:SPHEROID|ELLIPSOID)') ?? spheroids[key] ?? [a, rf].filter(Boolean).join(' / '),
    priCoordSysType: code ?? definition,
  }
}
