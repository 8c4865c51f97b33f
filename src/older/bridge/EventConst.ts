export { EventConst } from '@/engine/codes/EventConst'

/** Scenes tell whoever has opened them by callbacks: they raise no events. */
export const Map3DEventConst: Readonly<Record<string, string>> = {}
