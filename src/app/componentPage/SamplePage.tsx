/*
 * Gives a page the route context and the fixed frame it needs to be drawn without a navigator;
 * every sample gets the same route, without params, so a page that reads params finds none.
 */
import { NavigationRouteContext } from '@react-navigation/native'
import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'

interface SamplePageProps {
  low?: boolean
  children: ReactNode
}

/** A page as the navigator draws it. */
export function SamplePage({ low, children }: SamplePageProps) {
  return (
    <NavigationRouteContext.Provider value={{ key: 'sample', name: 'sample' }}>
      <View style={[styles.page, low && styles.low]}>{children}</View>
    </NavigationRouteContext.Provider>
  )
}

/**
 * low stands after page in the style array, so its 380 replaces the 720; when low is unset the
 * falsy entry is ignored.
 */
const styles = StyleSheet.create({
  page: { width: '100%', height: 720, borderWidth: 1, borderColor: '#DBDFE5' },
  low: { height: 380 },
})
