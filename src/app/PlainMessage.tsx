/*
 * Lays out a sign, an optional title, a text and optional children in a centred column, with no
 * state of its own.
 */
import type { ReactNode } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'
import { size } from '@/styles'

export interface PlainMessageProps {
  title?: string
  text: string
  /** What can be done about it. */
  children?: ReactNode
}

/** A few words in the middle of the page. */
export function PlainMessage({ title, text, children }: PlainMessageProps) {
  return (
    <View style={styles.page}>
      <Image source={{ uri: '/icons/quorvi.svg' }} style={styles.sign} />
      {title && (
        <Text role="heading" style={[styles.title, { fontSize: size.fontSize.fontSizeXXl }]}>
          {title}
        </Text>
      )}
      <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>{text}</Text>
      {children}
    </View>
  )
}

/**
 * These colours are read once, when the module loads. The font sizes are set inline above instead,
 * so they are read anew at each render.
 */
const styles = StyleSheet.create({
  page: {
    flex: 1,
    gap: 16,
    padding: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: look.surface,
  },
  sign: { width: 96, height: 96 },
  title: { maxWidth: 520, color: look.ink, fontWeight: '600', textAlign: 'center' },
  text: { maxWidth: 520, color: look.quiet, textAlign: 'center', whiteSpace: 'pre-wrap' },
})
