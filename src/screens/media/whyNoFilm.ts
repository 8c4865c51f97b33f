import { words } from '@/language'
import type { CameraFault } from '@/platform/camera'
import { whyNotKept } from '@/utils/whyFailed'

/** Why there is no film, or why it ended early. */
export function whyNoFilm(error: unknown): string {
  const { CAMERA_BUSY, FILM_UNSUPPORTED, FILM_UNEXPLAINED } = words().Application
  const reasons: Record<string, string> = {
    NotSupportedError: FILM_UNSUPPORTED,
    CameraError: CAMERA_BUSY,
  }
  return reasons[(error as Error).name] ?? (whyNotKept(error) || FILM_UNEXPLAINED)
}

/** Empty where a film has sound, and where no microphone was to be expected. */
export function whyNoSound(fault?: CameraFault): string {
  const { FILM_SILENT, FILM_SILENT_BUSY } = words().Application
  return { denied: FILM_SILENT, busy: FILM_SILENT_BUSY, missing: '', none: '' }[fault ?? 'none']
}
