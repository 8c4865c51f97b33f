import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'

/** In the order of their list. Films and drawings are named by the key. */
export const weatherEffects = [
  { key: 'SpringFlower', title: 'SPRING' },
  { key: 'CloudLightening', title: 'SUMMER' },
  { key: 'AutumnLeave', title: 'AUTUMN' },
  { key: 'Snow', title: 'WINTER' },
  { key: 'CartoonSnow', title: 'SNOW' },
  { key: 'Clouds', title: 'CLOUDS' },
] as const

export type WeatherEffect = (typeof weatherEffects)[number]

export const effectTitle = ({ title }: WeatherEffect) => words().Application[title]

export const effectFile = (key: string) => `${ConstPath.Common}Weather/${key}.mp4`
