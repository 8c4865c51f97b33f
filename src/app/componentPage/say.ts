import { Toast } from '@/utils/toast'

/** Shows what a component reports to its owner. */
export const say = (report: unknown) => Toast.show(JSON.stringify(report))
