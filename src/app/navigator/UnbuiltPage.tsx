import { words } from '@/components/words'
import { PlainPage } from './PlainPage'

/** Stands for every page that isn't built yet. */
export const UnbuiltPage = () => <PlainPage text={words().Application.UNBUILT} />
