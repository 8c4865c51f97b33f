import { Image, Pressable, ScrollView, Text } from 'react-native'
import { useStore } from '@/store'
import type { Module } from '../mapModules/Module'

export function ModuleList() {
  const modules = useStore(({ mapModules }) => mapModules.modules) as Module[]
  const language = useStore(({ setting }) => setting.language)
  return (
    <ScrollView>
      {modules.map((module) => {
        const chunk = module.getChunk(language)
        return (
          <Pressable key={chunk.key} role="button" onPress={() => chunk.action()}>
            <Image source={chunk.moduleImage} style={{ width: 88, height: 88 }} />
            <Text>{chunk.title}</Text>
          </Pressable>
        )
      })}
    </ScrollView>
  )
}
