import { Toast } from '@/utils/toast'

/** Shows what a component reports to its owner, if anything, or how that begins. */
export const say = (report: unknown) => Toast.show(JSON.stringify(report)?.slice(0, 200))
