/**
 * Names the map modules in English, also for unknown language codes; renamed keys must change in
 * each language.
 */
export const Map_Module = {
  MAP_EDIT: 'Map View',
  MAP_3D: 'Scene View',
  MAP_AR: 'AR Collection',
  MAP_AR_ANALYSIS: 'AR Analysis',
  MAP_AR_MAPPING: 'AR Mapping',
  MAP_NAVIGATION: 'Navigation',
  MAP_THEME: 'Thematic Map',
  MAP_COLLECTION: 'Surveying',
  MAP_PLOTTING: 'Plotting',
  MAP_ANALYST: 'Data Processing',
  APPLET_ADD: 'Add Applets',
}
