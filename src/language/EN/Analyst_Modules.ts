/**
 * Titles the analysis tools in English, also for languages not loaded yet. Its keys define the
 * section's type: one added here must be added to every other language.
 */
export const Analyst_Modules = {
  BUFFER_ANALYST_SINGLE: 'Buffer Analysis',
  BUFFER_ANALYST_MULTIPLE: 'Multi-Buffer Analysis',
  OVERLAY_ANALYSIS: 'Overlay Analysis',
  THIESSEN_POLYGON: 'Thiessen Polygon',
  ONLINE_ANALYSIS: 'Online Analysis',
  INTERPOLATION_ANALYSIS: 'Interpolation Analysis',
  OPTIMAL_PATH: 'Optimal Path',
  CONNECTIVITY_ANALYSIS: 'Connectivity Analysis',
  FIND_TSP_PATH: 'Find TSP Path',
  REGISTRATION_CREATE: 'New Registration',
  REGISTRATION_SPEEDINESS: 'Rapid Registration',
  PROJECTION_TRANSFORMATION: 'Projection Transformation',
}
