/*
 * Turns the detection of a SightSession into a flat set of calls. What is to be found and how it
 * is drawn is written through settings.change and read back from settings.own, while camera,
 * counts and model are reached directly. No state is kept here, so two views made from one session
 * share everything.
 */
import { whyNoCamera } from '@/platform/camera'
import { hasMotionSensors } from '@/platform/motion'
import type { AiModelInfo } from '../sight/ChosenModel'
import type { SightSession } from '../sight/createSightSession'
import type { HowToDetect } from '../sight/DetectionSettings'

/** Finds things in the camera's picture. Its settings and its model hold until others are chosen, also after a restart. */
export function createOAIDetectView({ detection }: Pick<SightSession, 'detection'>) {
  const { camera, classes, settings, counts, model } = detection
  // The function gets the settings as they are now and answers only the fields that change. Use it
  // where the new value depends on the old one, and set where it doesn't.
  const change = async (next: (now: HowToDetect) => Partial<HowToDetect>) => {
    await settings.change(next)
    return true
  }
  const set = (changed: Partial<HowToDetect>) => change(() => changed)

  return {
    // Not every browser can call back for each video frame, and mediaDevices is absent on pages
    // without a secure context, so both are looked for.
    checkIfAvailable: async () =>
      'mediaDevices' in navigator && 'requestVideoFrameCallback' in HTMLVideoElement.prototype,
    checkIfSensorsAvailable: hasMotionSensors,
    // The answer is a reason against the camera, so undefined means that it can be used.
    checkIfCameraAvailable: async () => (await whyNoCamera()) === undefined,

    async initAIDetect(language: string) {
      model.language = language
      return true
    },
    async startDetect() {
      // Opening the camera is a separate call, startCamera.
      camera.isLooking = true
      return true
    },
    async pauseDetect() {
      camera.isLooking = false
      return true
    },
    isDetect: async () => camera.isLooking,
    startCamera: () => camera.open(),
    stopCamera: async () => camera.close(),
    /** The camera ends with the view that shows it. */
    dispose: async () => detection.forget(),

    async getDetectArrayToUse() {
      const { wanted } = await settings.own()
      // Filtering classes instead of answering wanted keeps the order of classes and leaves out
      // keys that it doesn't have.
      return classes.filter((key) => wanted.includes(key))
    },
    getAllDetectArrayProvide: async () => classes,
    setDetectArrayToUse: (keys: readonly string[]) => set({ wanted: [...keys] }),
    setDetectItemEnable: (key: string, isWanted: boolean) =>
      change(({ wanted }) => {
        // The key is taken out first, so switching it on twice doesn't list it twice: with 'a' and
        // 'b' wanted, enabling 'a' gives 'b', 'a'.
        const others = wanted.filter((each) => each !== key)
        return { wanted: isWanted ? [...others, key] : others }
      }),
    clearDetectObjects: async () => detection.forget(),

    setDrawTileEnable: (names: boolean) => set({ names }),
    isDrawTileEnable: async () => (await settings.own()).names,
    setDrawConfidenceEnable: (confidence: boolean) => set({ confidence }),
    isDrawConfidenceEnable: async () => (await settings.own()).confidence,
    setSameColorEnable: (sameColor: boolean) => set({ sameColor }),
    setSameColor: (color: string) => set({ color }),
    setStrokeWidth: (stroke: number) => set({ stroke }),

    startCountTrackedObjs: () => set({ isCounting: true }),
    stopCountTrackedObjs() {
      // Stopping also drops what was counted, so a caller who wants the total must ask
      // getTrackedCount before.
      counts.clear()
      return set({ isCounting: false })
    },
    getIsCountTrackedMode: async () => (await settings.own()).isCounting,
    // Adds up the counts of all keys: 3 and 2 give 5, and without entries it is 0.
    getTrackedCount: async () => [...counts.values()].reduce((sum, count) => sum + count, 0),
    resetTrackedCount: async () => counts.clear(),

    setIsPolymerize: (gathers: boolean) => set({ gathers }),
    isPolymerize: async () => (await settings.own()).gathers,
    /** Parts of the picture. */
    setPolymerizeThreshold: (across: number, down: number) => set({ gap: { across, down } }),
    // Both numbers are replaced together; there is no way here to change one and keep the other.
    setPolySize: (across: number, down: number) => set({ groupSize: { across, down } }),

    setProjectionModeEnable: (projects: boolean) => set({ projects }),
    isProjectionModeEnable: async () => (await settings.own()).projects,
    setPOIOverlapEnable: (overlaps: boolean) => set({ overlaps }),
    isPOIOverlapEnable: async () => (await settings.own()).overlaps,

    savePreviewBitmap: () => detection.savePhoto(),
    /** What was tapped isn't stored. */
    clearClickAIRecognition: () => detection.dropPhoto(),

    setDetectInfo: (info: AiModelInfo) => model.use(info),
    getDetectInfo: () => model.inUse(),
  }
}
