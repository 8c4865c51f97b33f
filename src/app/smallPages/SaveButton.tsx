import { TextBtn } from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'

interface SaveButtonProps {
  title: string
  enabled: boolean
  onPress(): void
}

/** The button at the right of a header that keeps the choice. */
export const SaveButton = ({ title, enabled, onPress }: SaveButtonProps) => (
  <TextBtn
    btnText={title}
    btnClick={enabled ? onPress : () => Toast.show(words().Application.NOTHING_CHANGED)}
    isReady={enabled}
  />
)
