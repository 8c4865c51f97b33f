/**
 * Names the analysis methods in English; its keys bind every other language.
 */
export const Analyst_Methods = {
  CLIP: 'Clip',
  UNION: 'Union',
  ERASE: 'Erase',
  INTERSECT: 'Intersect',
  IDENTITY: 'Identity',
  XOR: 'XOR',
  UPDATE: 'Update',
  DENSITY: 'Density Analysis',
  AGGREGATE_POINTS_ANALYSIS: 'Aggregate Points Analysis',
}
