import { tellDeviceFault } from '@/platform/files/deviceFault'
import type { FileService } from '@/platform/files/files'
import type { Remote } from '@/platform/worker/channel'
import { EventConst } from '../codes/EventConst'
import { keepPicture } from '../media/keepPicture'
import type { Session } from '../session'
import type { Box } from './Box'
import { CameraWatch } from './CameraWatch'
import type { Sight } from './sight.worker'
import { watchParking } from './watchParking'

/** Where nobody may stand: the user holds the device so that this frame covers the place. */
const forbidden: Box = { label: 0, score: 1, left: 0.1, top: 0.45, right: 0.9, bottom: 0.95 }

/** Photographs vehicles that stand where they may not. */
export class Parking {
  readonly place = forbidden
  readonly camera = new CameraWatch((picture) => this.#look(picture))
  #watch = watchParking(forbidden)

  constructor(
    private readonly session: Session,
    private readonly files: FileService,
    private readonly sight: () => Remote<Sight>,
  ) {}

  begin(): void {
    this.#watch = watchParking(forbidden)
  }

  async #look(picture: ImageBitmap): Promise<void> {
    const late = this.#watch(await this.sight().things(picture), performance.now())
    if (late.length === 0) return
    try {
      const path = await keepPicture(this.session, this.files, await this.camera.photo())
      this.session.events.emit(EventConst.ILLEGALLYPARK, path)
    } catch (error) {
      console.error(`A parked vehicle's photo can't be written: ${error}`)
      tellDeviceFault(error)
      // It is photographed once more if it goes on standing there.
      this.begin()
    }
  }
}
