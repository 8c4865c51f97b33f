/*
 * Lays out a toolbar from a mixed list: known keys become labelled picture buttons, React elements
 * are put in as they are, and anything else is left out. The caller decides through `btns` which
 * buttons stand and in what order, and hands over the handlers separately, so a key without its
 * handler still shows a button, which then does nothing when pressed.
 */
import { isValidElement, type ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { getToolAssets } from '@/assets'
import { BtnOne } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { scaleSize } from '@/utils/screen'

type Key = 'add' | 'edit' | 'delete' | 'addImageVideo'

interface Props {
  /** In the order in which they stand, between buttons of the caller's own. */
  btns?: readonly (Key | ReactNode)[]
  add?(): void
  edit?(): void
  delete?(): void
  /** What the table is for. It looks the same for all. */
  type?: 'EDIT' | 'ATTRIBUTE'
}

/** What can be done with the rows of a table. */
export function LayerAttributeTab({ btns = [], add, edit, delete: remove }: Props) {
  const { Map_Attribute, Map_Main_Menu, Prompt, Workspace_Pages } = words()
  const { list, edit: edits } = getToolAssets()
  // `add` and `addImageVideo` share one handler and one picture and differ only in their title.
  const buttons = {
    add: [Map_Attribute.ATTRIBUTE_FIELD_ADD, list.add, add],
    edit: [Map_Main_Menu.EDIT, edits.editNodes, edit],
    delete: [Prompt.DELETE, edits.remove, remove],
    addImageVideo: [Workspace_Pages.ADD_MEDIA, list.add, add],
  } as const
  return (
    <View role="toolbar" style={styles.bar}>
      {btns.map((each) => {
        // An element of the caller's own gets no key here, so it should bring one. After it only
        // own keys of `buttons` pass: 'edit' makes a button, while null, false or a string such as
        // 'toString' gives nothing.
        if (isValidElement(each)) return each
        if (typeof each !== 'string' || !Object.hasOwn(buttons, each)) return null
        const [title, image, action] = buttons[each as Key]
        return (
          <BtnOne
            key={each}
            size={BtnOne.SIZE.SMALL}
            title={title}
            image={image}
            onPress={() => action?.()}
            style={styles.button}
          />
        )
      })}
    </View>
  )
}

LayerAttributeTab.Type = { EDIT: 'EDIT', ATTRIBUTE: 'ATTRIBUTE' } as const

const styles = StyleSheet.create({
  bar: {
    minHeight: 64,
    paddingVertical: 6,
    rowGap: 6,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
    backgroundColor: look.surface,
  },
  button: { marginStart: scaleSize(60) },
})
