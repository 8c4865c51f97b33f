import { UsualTitle } from '@/components'
import { Toast } from '@/utils/toast'

/** Above the maps that were used last. */
export const HomeUsualTitle = () => (
  <UsualTitle title="最近常用" isRightBtn btnText="更多" btnClick={() => Toast.show('待完善')} />
)
