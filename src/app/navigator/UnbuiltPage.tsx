import { PlainMessage } from './PlainMessage'

/** Stands for every page that isn't built yet. */
export const UnbuiltPage = () => <PlainMessage about="unbuilt" />
