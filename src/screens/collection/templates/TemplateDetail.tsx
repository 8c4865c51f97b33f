/*
 * Shows a collection template as a tree whose nodes can be added, edited and deleted, and writes
 * it to an XML file on completion. All edits go through `nodes`, which is replaced and not changed
 * in place, and act on the node at `current`. So each button first stores its place and then opens
 * the menu, the form or the question. Completing leads to `save`, directly for a template with a
 * title and through the naming dialog for a new one. `save` writes the file, makes it the map's
 * template, leaves the screen and then updates the store and the toolbar.
 */
import { useRef, useState } from 'react'
import { type GestureResponderEvent, Image, Pressable, StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import {
  Container,
  Dialog,
  type DialogHandle,
  InputDialog,
  type InputDialogHandle,
  PopMenu,
  type PopMenuHandle,
  TextBtn,
  TreeList,
  TreeListItem,
} from '@/components'
import { Message } from '@/components/Dialog/Message'
import { useDevice } from '@/components/useDevice'
import { ConstPath } from '@/constants/ConstPath'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { ToolbarDispatcher } from '@/screens/map/toolbar/ToolbarDispatcher'
import { setSymbolTemplates, store } from '@/store'
import { cloneObj } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import {
  addChild,
  addRoot,
  defaultTree,
  insertAfter,
  nodeAt,
  type Place,
  removeNode,
  replaceNode,
} from './editNodes'
import { setMapTemplate, templateFolder } from './mapTemplate'
import { nodeOf, sectionsOf } from './nodeSections'
import { type TemplateNode, typeName } from './TemplateNode'
import { TemplatePopView, type TemplatePopViewHandle, type TemplateSection } from './TemplatePopView'
import { type TemplateDocument, XMLUtil } from './XMLUtil'

interface TemplateDetailProps {
  /** Name of the template; a new one has none, and nothing of the rest. */
  title?: string
  data?: TemplateNode[]
  path?: string
  /** Called once it is saved. */
  cb?(): void
}

/** A node as the tree list takes it. */
interface TreeNode {
  title: string
  /**
   * The indexes from the root down: [0, 2] is the third child of the first root.
   */
  place: Place
  childGroups: TreeNode[]
  $: { type: string }
}

/**
 * Calls itself for the children and hands its own place down, so the children of [1] get [1, 0],
 * [1, 1] and so on. The places hold for this state of `nodes` only, which is why the tree is built
 * anew at each render.
 */
const treeOf = (nodes: readonly TemplateNode[] = [], above: Place = []): TreeNode[] =>
  nodes.map(({ code, name, type, childGroups }, index) => {
    const place = [...above, index]
    return {
      title: `${code} ${name}`,
      place,
      childGroups: treeOf(childGroups, place),
      $: { type: typeName(type) },
    }
  })

/** Edits a collection template as a tree of kinds. Saving it makes it the template of the open map. */
export function TemplateDetail({ title, data, cb }: TemplateDetailProps) {
  const device = useDevice()
  // A copy, so that `data` stays as it was handed over: `written` compares the edited nodes with
  // it.
  const [nodes, setNodes] = useState<readonly TemplateNode[]>(() => (data ? cloneObj(data) : defaultTree()))
  // What the menu, the form and the delete question act on. It starts at the first root.
  const [current, setCurrent] = useState<Place>([0])
  /** Nodes that got children here show them. */
  const [opened, setOpened] = useState<readonly string[]>([])
  const menu = useRef<PopMenuHandle>(null)
  const question = useRef<DialogHandle>(null)
  const naming = useRef<InputDialogHandle>(null)
  const form = useRef<TemplatePopViewHandle>(null)
  const { Template, Prompt, Map_Settings, Analyst_Labels } = words()

  function openMenu(place: Place, { nativeEvent }: GestureResponderEvent) {
    setCurrent(place)
    menu.current?.setVisible(true, { x: nativeEvent.pageX, y: nativeEvent.pageY })
  }
  function askToDelete(place: Place) {
    setCurrent(place)
    question.current?.setDialogVisible(true)
  }
  function edit(place: Place) {
    setCurrent(place)
    form.current?.setVisible(true)
  }
  function addBelow() {
    setNodes(addChild(nodes, current))
    // The place is kept as text, since arrays are compared by identity: [0, 1] becomes "0,1", as
    // `drawNode` looks it up.
    setOpened([...opened, String(current)])
  }
  // Takes over what the form hands back. A node without a name is refused and the form stays open,
  // so nothing typed is lost. If there is no node at the place, the form just closes.
  function apply(sections: TemplateSection[]) {
    const node = nodeAt(nodes, current)
    const edited = node && nodeOf(node, sections)
    if (edited && !edited.name) return Toast.show(Prompt.ERROR_INFO_EMPTY)
    if (edited) setNodes(replaceNode(nodes, current, edited))
    form.current?.setVisible(false)
  }

  // A new template has no title yet: the naming dialog takes over and goes on with `saveNew`.
  async function complete() {
    if (!title) return naming.current?.setDialogVisible(true)
    await save(title)
  }
  // The dialog closes only after a successful save. With a name that is taken, or after a failure,
  // it stays open for another try.
  async function saveNew(name: string) {
    if (await FileTools.fileIsExist(`${templateFolder()}${name}.xml`))
      return Toast.show(Prompt.FILENAME_ALREADY_EXIST)
    if (await save(name)) naming.current?.setDialogVisible(false)
  }
  // The order matters: the file has to exist before the map refers to it, and the caller is told
  // only when both are done. An error in any of these steps is shown and gives false. Opening the
  // template in the toolbar comes after the `try`, so trouble there isn't reported as a failed
  // save.
  async function save(name: string): Promise<boolean> {
    const path = await FileTools.appendingHomeDirectory(`${templateFolder()}${name}.xml`)
    try {
      const tree = await written(name, path)
      // The map gets the part of the path behind `UserPath`. If that were "U/", "/home/U/a/b.xml"
      // would become "a/b.xml". The path has to contain it for the cut to be right.
      await setMapTemplate(path.slice(path.indexOf(ConstPath.UserPath) + ConstPath.UserPath.length))
      cb?.()
      NavigationService.goBack('TemplateManager')
      await store.dispatch(setSymbolTemplates({ path, data: tree, name }))
    } catch (error) {
      tellFailure(Prompt.SAVE_FAILED, error)
      return false
    }
    await ToolbarDispatcher.getData().actions?.openTemplate?.(ConstToolType.COLLECTION)
    return true
  }
  /** The template as it is in its file. One without changes isn't written again. */
  async function written(name: string, path: string): Promise<TemplateDocument> {
    const tree = XMLUtil.obj2Xml(name, nodes)
    // Both trees are made in the same way and with the same name, so their text differs only if
    // the nodes do. A new template has neither title nor data and is always written.
    if (title && data && JSON.stringify(tree) === JSON.stringify(XMLUtil.obj2Xml(name, data))) return tree
    const file = await XMLUtil.writeXML(path, nodes)
    // Turns a write without a result into an error, so that `save` stops before the map is pointed
    // to the file.
    if (!file) throw new Error('Its file is as before')
    return file.xmlObj
  }

  // Undefined if nothing stands at `current`, for instance after the last root was deleted; the
  // form then gets no sections.
  const node = nodeAt(nodes, current)
  // Passes itself on as `renderChild`, so nodes at every depth get the same row and buttons.
  const drawNode = ({ data: each, index }: { data: TreeNode; index: number }) => {
    // Also part of the key, together with whether the place is in `opened`. When a node gets its
    // first child here, the key changes and React mounts the row anew, this time with its children
    // shown.
    const place = String(each.place)
    return (
      <TreeListItem
        key={`${place} ${opened.includes(place)}`}
        data={each}
        index={index}
        defaultShowChildren={opened.includes(place)}
        onPress={({ data: pressed }) => edit(pressed.place)}
        renderChild={drawNode}
        rightView={() => (
          <View style={styles.buttons}>
            <NodeButton
              title={`${Analyst_Labels.ADD} ${each.title}`}
              image={getPublicAssets().common.icon_plus}
              onPress={(event) => openMenu(each.place, event)}
            />
            <NodeButton
              title={`${Prompt.DELETE} ${each.title}`}
              image={getPublicAssets().common.icon_delete_black}
              onPress={() => askToDelete(each.place)}
            />
          </View>
        )}
        style={styles.row}
      />
    )
  }
  return (
    <Container
      headerProps={{
        title: title ?? Template.COLLECTION_TEMPLATE_CREATE,
        headerRight: <TextBtn btnText={Prompt.COMPLETE} btnClick={() => void complete()} />,
      }}
    >
      <TreeList data={treeOf(nodes)} renderItem={drawNode} style={styles.tree} />
      <PopMenu
        ref={menu}
        hasCancel={false}
        data={[
          { title: Template.CREATE_ROOT_NODE, action: () => setNodes(addRoot(nodes)) },
          { title: Template.CREATE_CHILD_NODE, action: addBelow },
          { title: Template.INSERT_NODE, action: () => setNodes(insertAfter(nodes, current)) },
        ]}
      />
      <Dialog
        ref={question}
        type="modal"
        backHide
        confirmBtnTitle={Prompt.DELETE}
        cancelBtnTitle={Prompt.CANCEL}
        confirmAction={() => {
          setNodes(removeNode(nodes, current))
          question.current?.setDialogVisible(false)
        }}
      >
        <Message text={Prompt.DELETE_CONFIRM} />
      </Dialog>
      <InputDialog
        ref={naming}
        title={Template.COLLECTION_TEMPLATE_NAME}
        confirmBtnTitle={Map_Settings.CONFIRM}
        cancelBtnTitle={Map_Settings.CANCEL}
        confirmAction={saveNew}
      />
      <TemplatePopView
        ref={form}
        height={device.height * 0.75}
        data={node ? sectionsOf(node) : []}
        confirm={apply}
      />
    </Container>
  )
}

interface NodeButtonProps {
  /**
   * Not drawn, only given to screen readers. It includes the node's own title, since the icons are
   * the same in each row.
   */
  title: string
  image: { uri: string }
  onPress(event: GestureResponderEvent): void
}

const NodeButton = ({ title, image, onPress }: NodeButtonProps) => (
  <Pressable
    role="button"
    aria-label={title}
    onPress={onPress}
    style={({ pressed }) => [styles.button, pressed && styles.held]}
  >
    <Image source={image} style={styles.icon} />
  </Pressable>
)

const styles = StyleSheet.create({
  tree: { flex: 1 },
  row: { minHeight: 64 },
  buttons: { flexDirection: 'row' },
  button: { width: 56, height: 56, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.5 },
  icon: { width: 28, height: 28 },
})
