import { InputDialog } from '@/components'
import { words } from '@/language'
import { slot } from './slot'

/** Asks for a name over a map or a scene. Tools open it by `setInputDialogVisible`. */
export const NameDialog = () => <InputDialog ref={slot('NameDialog')} label={words().Map_Label.NAME} />
