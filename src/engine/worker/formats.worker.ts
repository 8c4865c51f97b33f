/** The worker for files of other programs. */
import { serve } from '@/platform/worker/channel'
import { Formats } from '../data/formats/Formats'

serve(self as never, { formats: new Formats() })
