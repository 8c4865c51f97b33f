import { ChunkType } from '@/constants/ChunkType'
import { GLOBAL } from '@/utils/GLOBAL'

/** Whether places are looked for in the open 3D scene, not on a map. */
export const isInScene = () => GLOBAL.Type === ChunkType.MAP_3D
