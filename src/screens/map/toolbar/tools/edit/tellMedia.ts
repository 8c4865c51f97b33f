import { OMediaCollector, type SelectedObject } from '@/bridge/EngineBridge'

/** Photos lie where their object is, and tours run through them: both follow an object that was edited. */
export async function tellMedia({ layerInfo, fieldInfo, id }: SelectedObject): Promise<void> {
  try {
    const { name } = layerInfo
    if (await OMediaCollector.isTourLayer(name)) await OMediaCollector.updateTour(name)
    else if (fieldInfo.some((field) => field.name === 'MediaFilePaths' && field.value))
      await OMediaCollector.updateMedia(name, [id])
  } catch (error) {
    console.warn(`The photos of an edited object stay where they were: ${error}`)
  }
}
