import type { FileService } from '@/platform/files/files'
import { EventConst } from '../codes/EventConst'
import { keepPicture } from '../media/keepPicture'
import { localTime } from '../media/localTime'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import type { AiModelInfo } from '../sight/ChosenModel'
import type { SightSession } from '../sight/createSightSession'

/** What a photo may show, the likeliest first. */
export interface Classification {
  results: { Title: string; Confidence: string; Time: string }[]
}

/** Tells what a photo shows. */
export function createOAIClassifyView(
  session: Session,
  { sight, teller, viewfinder }: Pick<SightSession, 'sight' | 'teller' | 'viewfinder'>,
  files: FileService,
) {
  let last = ''
  /** Pixels across a photo, as it is looked at. */
  let width: number | undefined
  let isQuantised = false

  return {
    async initAIClassify(_alias: string, _dataset: string, language: string) {
      teller.language = language
      return true
    },
    startPreview: () => viewfinder.open(),
    stopPreview: async () => viewfinder.close(),
    /** Answers the photo's path. */
    captureImage: async () => keepPicture(session, files, await viewfinder.photo()),
    /** Without results nothing was recognised. Rejects when the model can't be loaded. */
    async loadImageUri(path: string): Promise<Classification> {
      const picture = await createImageBitmap(await files.content(path), {
        resizeWidth: width,
      }).catch(() => undefined)
      if (!picture) return { results: [] }
      try {
        const classes = await teller.look((own) => sight().classes(picture, own, isQuantised))
        last = path
        const Time = localTime()
        const results = classes.map(({ label, score }) => ({
          ...{ Title: teller.nameOf(label), Confidence: `${Math.round(score * 100)}%`, Time },
        }))
        session.events.emit(EventConst.RECOGNIZE_IMAGE, { results })
        return { results }
      } finally {
        picture.close()
      }
    },
    /** Files of the device are known by their paths. */
    getImagePath: async (uri: string) => uri,
    async clearBitmap() {
      last = ''
      return true
    },
    /** The object that the last photo was just stored with. From the album it may belong to older ones, too. */
    async lastItem({ datasourceAlias, datasetName }: { datasourceAlias: string; datasetName: string }) {
      const ref = await openedDataset(session, datasourceAlias, datasetName)
      if (!last) return undefined
      const { rows } = await session.data.records(ref, { page: 0, size: 1, filter: 'OvID DESC' })
      return rows[0] && Number(rows[0][0])
    },
    /** Photos are made so wide before the model sees them; 0 leaves them as they are. */
    async setInputSize(size: number) {
      width = size || undefined
    },
    /** For models of the user's own that take broken numbers: whether those are the colours, 0 to 255. Else they lie around zero. */
    async setQuant(isOn: boolean) {
      isQuantised = isOn
    },
    setModel: (info: AiModelInfo) => teller.use(info),
    getCurrentModel: () => teller.inUse(),
    async dispose() {
      last = ''
    },
  }
}
