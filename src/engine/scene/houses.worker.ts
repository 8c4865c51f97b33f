/** The worker that builds houses. */
import { serve } from '@/platform/worker/channel'
import { buildHouses } from './buildHouses'

serve(self as never, { houses: { build: buildHouses } })
