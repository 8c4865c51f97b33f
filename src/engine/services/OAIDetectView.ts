import { whyNoCamera } from '@/platform/camera'
import { hasMotionSensors } from '@/platform/motion'
import type { AiModelInfo } from '../sight/ChosenModel'
import type { SightSession } from '../sight/createSightSession'

/** Finds things in the camera's picture. Its settings hold until the application ends, its model until another one is chosen. */
export function createOAIDetectView({ detection }: Pick<SightSession, 'detection'>) {
  const { camera, classes, wanted, look, counts, model } = detection
  let projects = false
  let overlaps = false

  return {
    checkIfAvailable: async () =>
      'mediaDevices' in navigator && 'requestVideoFrameCallback' in HTMLVideoElement.prototype,
    checkIfSensorsAvailable: hasMotionSensors,
    checkIfCameraAvailable: async () => (await whyNoCamera()) === undefined,

    async initAIDetect(language: string) {
      model.language = language
      return true
    },
    async startDetect() {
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

    getDetectArrayToUse: async () => classes.filter((key) => wanted.has(key)),
    getAllDetectArrayProvide: async () => classes,
    async setDetectArrayToUse(keys: readonly string[]) {
      wanted.clear()
      for (const key of keys) wanted.add(key)
      return true
    },
    async setDetectItemEnable(key: string, isWanted: boolean) {
      if (isWanted) wanted.add(key)
      else wanted.delete(key)
      return true
    },
    clearDetectObjects: async () => detection.forget(),

    async setDrawTileEnable(names: boolean) {
      look.names = names
      return true
    },
    isDrawTileEnable: async () => look.names,
    async setDrawConfidenceEnable(confidence: boolean) {
      look.confidence = confidence
      return true
    },
    isDrawConfidenceEnable: async () => look.confidence,
    async setSameColorEnable(sameColor: boolean) {
      look.sameColor = sameColor
      return true
    },
    async setSameColor(color: string) {
      look.color = color
      return true
    },
    async setStrokeWidth(stroke: number) {
      look.stroke = stroke
      return true
    },

    async startCountTrackedObjs() {
      detection.isCounting = true
      return true
    },
    async stopCountTrackedObjs() {
      detection.isCounting = false
      counts.clear()
      return true
    },
    getIsCountTrackedMode: async () => detection.isCounting,
    getTrackedCount: async () => [...counts.values()].reduce((sum, count) => sum + count, 0),
    resetTrackedCount: async () => counts.clear(),

    async setIsPolymerize(gathers: boolean) {
      look.gathers = gathers
      return true
    },
    isPolymerize: async () => look.gathers,
    /** Parts of the picture. */
    async setPolymerizeThreshold(across: number, down: number) {
      look.gap = { across, down }
      return true
    },
    async setPolySize(across: number, down: number) {
      look.groupSize = { across, down }
      return true
    },

    async setProjectionModeEnable(isOn: boolean) {
      projects = isOn
      return true
    },
    isProjectionModeEnable: async () => projects,
    async setPOIOverlapEnable(isOn: boolean) {
      overlaps = isOn
      return true
    },
    isPOIOverlapEnable: async () => overlaps,

    savePreviewBitmap: () => detection.savePhoto(),
    /** What was tapped isn't stored. */
    clearClickAIRecognition: () => detection.dropPhoto(),

    setDetectInfo: (info: AiModelInfo) => model.use(info),
    getDetectInfo: async () => model.info,
  }
}
