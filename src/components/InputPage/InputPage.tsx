import { InputForm, type InputFormParams } from './InputForm'

interface InputPageProps extends InputFormParams {
  value?: string
  /** Leaves the page, which stays open by itself. */
  cb?: (value: string) => void
}

/** Asks for a name, a number, a web address or any text. */
export function InputPage({ cb, ...params }: InputPageProps) {
  return <InputForm {...params} confirm={(value) => cb?.(value as string)} />
}
