/*
 * Titles the analysis tools in French. Several leave out the word for analysis, such as
 * "Superposition" for "Overlay Analysis", so the remaining words alone tell the tools apart.
 */
import type { LanguagePack } from '../LanguagePack'

export const Analyst_Modules: LanguagePack['Analyst_Modules'] = {
  BUFFER_ANALYST_SINGLE: 'Zone tampon',
  BUFFER_ANALYST_MULTIPLE: 'Tampons multiples',
  OVERLAY_ANALYSIS: 'Superposition',
  THIESSEN_POLYGON: 'Polygones de Thiessen',
  ONLINE_ANALYSIS: 'Analyse en ligne',
  INTERPOLATION_ANALYSIS: 'Interpolation',
  OPTIMAL_PATH: 'Itinéraire optimal',
  CONNECTIVITY_ANALYSIS: 'Connectivité',
  FIND_TSP_PATH: 'Voyageur de commerce',
  REGISTRATION_CREATE: 'Nouveau calage',
  REGISTRATION_SPEEDINESS: 'Calage rapide',
  PROJECTION_TRANSFORMATION: 'Reprojection',
}
