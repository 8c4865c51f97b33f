/** The worker that writes data files anew while nobody needs them. It can be ended at any moment. */
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { opfsStore } from '@/platform/files/opfsStore'
import { serve } from '@/platform/worker/channel'
import { copyWithoutRoom } from '../data/storage/compact'
import { deviceStore } from '../data/storage/deviceStore'

// The worker that owns the files has started this one, and leaves it those that it works on.
const copy = copyWithoutRoom(deviceStore(new DeviceFiles(opfsStore())))

serve(self as never, { compact: { copy } })
