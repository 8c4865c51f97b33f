import type { ThemeType } from '@/constants/ThemeType'

/** What screens share outside the store. A slot is empty until its owner fills it. */
export interface Registry {
  ThemeType?: ThemeType
  isPad?: boolean
  currentLayer?: { name: string }
}

export const GLOBAL: Registry = {}
