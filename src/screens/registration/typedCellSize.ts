import { typedNumber } from '@/components/Input/typedNumber'

/** Digits with at most one point. What holds a point stays as it was typed, so that typing can go on. */
export function typedCellSize(typed: string): number | string {
  const [whole = '', ...parts] = typedNumber(typed)
    .replace(/[^\d.]/g, '')
    .split('.')
  return parts.length > 0 ? `${whole}.${parts.join('')}` : Number(whole)
}
