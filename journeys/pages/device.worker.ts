/*
 * Serves file operations on the browser's private file system to the page that starts this worker.
 */
import { DeviceFiles } from '../../src/platform/files/DeviceFiles'
import { opfsStore } from '../../src/platform/files/opfsStore'
import { type Endpoint, serve } from '../../src/platform/worker/channel'

serve(globalThis as unknown as Endpoint, { files: new DeviceFiles(opfsStore()) })
