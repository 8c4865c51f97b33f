/*
 * Names the analysis methods in French. UNION may equal the English: the language test compares
 * only texts of several words.
 */
import type { LanguagePack } from '../LanguagePack'

export const Analyst_Methods: LanguagePack['Analyst_Methods'] = {
  CLIP: 'Découpage',
  UNION: 'Union',
  ERASE: 'Effacement',
  INTERSECT: 'Intersection',
  IDENTITY: 'Identité',
  XOR: 'Différence symétrique',
  UPDATE: 'Mise à jour',
  DENSITY: 'Analyse de densité',
  AGGREGATE_POINTS_ANALYSIS: 'Agrégation de points',
}
