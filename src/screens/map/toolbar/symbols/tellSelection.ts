/*
 * Shows a toast with the code and name of what was chosen, or whichever exists.
 */
import { words } from '@/language'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'

export const tellSelection = ({ code, name }: { code?: string; name?: string }) =>
  Toast.show(words().Prompt.THE_CURRENT_SELECTION + isolated([code, name].filter(Boolean).join(' ')))
