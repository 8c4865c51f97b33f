import { usePageParams } from '@/utils/navigation/page'
import { InputForm, type InputFormParams } from './InputForm'

export interface InputPageParams<Value extends string | number = string> extends InputFormParams {
  value?: Value
  /** Leaves the page, which stays open by itself. A number that nobody edited comes as a number. */
  cb?: (value: string | Value) => void
}

/** Asks for a name, a number, a web address or any text. */
export function InputPage() {
  const { cb, ...params } = usePageParams<InputPageParams>()
  return <InputForm {...params} confirm={(value) => cb?.(value as string)} />
}
