/** The field in which a road dataset keeps the names of its roads. */
export const roadName = 'RoadName'
