import { type Ref, useRef } from 'react'
import { StyleSheet, TextInput, type TextInputProps } from 'react-native'
import { size } from '@/styles'
import { markProposal } from '../Input/markText'
import { fieldLook, look } from '../look'
import { useInSight } from '../useInSight'

export interface DialogFieldProps extends TextInputProps {
  ref?: Ref<TextInput>
  isWrong?: boolean
}

/** The text field of a dialog. It stays in sight when the keyboard slides in. */
export function DialogField({ ref, isWrong, ...props }: DialogFieldProps) {
  const own = useRef<TextInput>(null)
  useInSight(own)
  return (
    <TextInput
      ref={(input) => {
        own.current = input
        if (typeof ref === 'function') ref(input)
        else if (ref) ref.current = input
      }}
      placeholderTextColor={look.quiet}
      onFocus={markProposal}
      style={[styles.field, { fontSize: Math.max(16, size.fontSize.fontSizeLg) }, isWrong && styles.wrong]}
      {...props}
    />
  )
}

const styles = StyleSheet.create({
  // Apple's browser zooms into fields with letters smaller than 16.
  field: {
    ...fieldLook,
    flex: 1,
    minWidth: 0,
    minHeight: 48,
    paddingHorizontal: 12,
    backgroundColor: look.surface,
    textAlign: 'center',
  },
  wrong: { borderColor: look.alarm },
})
