import { ConstPath } from '@/constants/ConstPath'
import { GLOBAL } from '@/utils/GLOBAL'

/** In the order of their list. Films and drawings are named by the key. */
export const weatherEffects = [
  { key: 'SpringFlower', CN: '春天', EN: 'spring' },
  { key: 'CloudLightening', CN: '夏天', EN: 'summer' },
  { key: 'AutumnLeave', CN: '秋天', EN: 'autumn' },
  { key: 'Snow', CN: '冬天', EN: 'winter' },
  { key: 'CartoonSnow', CN: '雪花', EN: 'snow' },
  { key: 'Clouds', CN: '云', EN: 'Clouds' },
] as const

export type WeatherEffect = (typeof weatherEffects)[number]

export const effectTitle = (effect: WeatherEffect) => effect[GLOBAL.language === 'CN' ? 'CN' : 'EN']

export const effectFile = (key: string) => `${ConstPath.Common}Weather/${key}.mp4`
