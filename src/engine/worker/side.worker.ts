/** The worker for long work on datasets. */
import { serve } from '@/platform/worker/channel'
import { openFile } from '../data/formats/workFiles'
import { runSideJob } from './sideJobs'

serve(self as never, { side: { run: runSideJob(openFile) } })
