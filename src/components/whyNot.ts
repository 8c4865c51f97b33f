import { Toast } from '@/utils/toast'

/** For a button that can do nothing now: it is to look dim, and a tap on it says why. */
export const whyNot = (reason: string) => ({ 'aria-disabled': true, onPress: () => Toast.show(reason) })
