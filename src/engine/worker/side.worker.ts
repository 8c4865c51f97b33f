/** The worker for long work on datasets. */
import { serve } from '@/platform/worker/channel'
import { openFile } from '../data/formats/workFiles'
import { sqlite } from '../data/storage/sqlite'
import { nativeGeos } from '../geometry/geos'
import { runSideJob } from './sideJobs'

// Both get ready while the inputs are still being copied. What fails here fails again, and is told, when it is needed.
sqlite()
  .then(nativeGeos)
  .catch(() => {})

serve(self as never, { side: { run: runSideJob(openFile) } })
