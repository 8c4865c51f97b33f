/*
 * Lists the name, unit, datum and ellipsoid of a coordinate system in four rows. The unit comes as
 * a number that `getUnitName` turns into a word, or into an empty string when the number isn't in
 * its table.
 */
import type { SystemFacts as Facts } from '@/bridge/EngineBridge'
import { SettingRow } from '@/components/Row/SettingRow'
import { words } from '@/language'
import { getUnitName } from './unitName'

/** What there is to say about a coordinate system. */
export function SystemFacts({ coordName, coordUnit, geoDatumName, geoSpheroid }: Facts) {
  const texts = words().Analyst_Labels
  return (
    <>
      <SettingRow title={texts.PROJECTION_COORDS_NAME} value={coordName} />
      <SettingRow title={texts.PROJECTION_COORDS_UNIT} value={getUnitName(coordUnit)} />
      <SettingRow title={texts.PROJECTION_GROUND_DATUM} value={geoDatumName} />
      <SettingRow title={texts.PROJECTION_REFERENCE_ELLIPSOID} value={geoSpheroid} />
    </>
  )
}
