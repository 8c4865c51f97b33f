import { OMap } from '@/bridge/EngineBridge'

/** Guidance that can't be ended must not keep anybody on the map. */
export async function endGuidance(): Promise<void> {
  for (const end of [OMap.stopGuide, OMap.clearPoint])
    await end().catch((error: unknown) => console.warn(String(error)))
}
