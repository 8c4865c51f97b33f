/** Several of these work on the tiles of one picture. */
import { serve } from '@/platform/worker/channel'
import { tileWork } from './tileWork'

serve(self as never, { tiles: tileWork })
