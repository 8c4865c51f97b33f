import { words } from '@/components/words'
import { Toast } from '@/utils/toast'

export const tellSelection = ({ code, name }: { code?: string; name?: string }) =>
  Toast.show(words().Prompt.THE_CURRENT_SELECTION + [code, name].filter(Boolean).join(' '))
