/*
 * Opens the workspace at the given path and lets the user save, copy or close it, add datasources
 * beside it and look through its datasources and maps. One component holds all the state: `page`
 * picks which entry of `pages` is drawn, and `before` says where the back arrow goes. The effect
 * has to finish before the buttons have a workspace to work on; until then their calls yield
 * undefined, which counts as failure or as an empty list. Button, NameForm and Names are the parts
 * the pages are built from.
 */
import { type ReactNode, useEffect, useState } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native'
import { EngineType } from '@/engine/codes/EngineType'
import { alert } from '@/platform/alert'
import { files } from '@/platform/files/files'
import { lastName, parentFolder } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import { letters } from '@/platform/letters'
import { oneAtATime } from '@/platform/oneAtATime'
import { platform } from '@/platform/platform'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { Workspace } from '../classes'
import { Utility } from '../Utility'
import { workspaceManagerTexts } from './workspaceManagerTexts'

type Page = 'main' | 'info' | 'saveAs' | 'newDatasource' | 'datasources' | 'maps'

/** Where the back button leads. */
const before: Partial<Record<Page, Page>> = {
  info: 'main',
  newDatasource: 'info',
  datasources: 'info',
  maps: 'info',
}

/** A datasource, or an empty file for other programs. */
type Kind = keyof ReturnType<typeof workspaceManagerTexts>['kinds']
/**
 * Written as they are when one of these kinds is chosen. 'pqb' is left out because the workspace
 * itself creates that one.
 */
const emptyFiles: Record<Exclude<Kind, 'pqb'>, string> = {
  kml: '<?xml version="1.0" encoding="UTF-8"?>\n<kml xmlns="http://www.opengis.net/kml/2.2"><Document/></kml>\n',
  geojson: '{"type":"FeatureCollection","features":[]}\n',
}

/** Lines on 24 × 24. */
const icons = {
  back: 'M15 4 7 12l8 8',
  datasource: 'M4 6c0-4 16-4 16 0v12c0 4-16 4-16 0zM4 6c0 4 16 4 16 0M4 12c0 4 16 4 16 0',
  map: 'M3 6l6-2 6 2 6-2v14l-6 2-6-2-6 2zM9 4v14M15 6v14',
}
const Icon = ({ path, size }: { path: string; size: number }) => (
  <svg width={size} height={size} viewBox="0 0 24 24" aria-hidden="true">
    <path d={path} fill="none" stroke="#1B4FA8" strokeWidth={2} strokeLinejoin="round" />
  </svg>
)

/** Opens a workspace file, saves and closes it, and shows what it holds. */
export function OVWorkspaceManagerView({ path }: { path: string }) {
  const [page, setPage] = useState<Page>('main')
  // Undefined until the effect has made one. Results are therefore compared with true, so that a
  // missing workspace is treated like a refusal.
  const [workspace, setWorkspace] = useState<InstanceType<typeof Workspace>>()
  // Starts as the given path and becomes the full one after opening. The folder for new files and
  // the name on the screen both come from it.
  const [file, setFile] = useState(path)
  // Also part of the keys of both lists, so a change mounts them anew and makes them read again.
  const [isOpen, setOpen] = useState(false)
  const [isClosed, setClosed] = useState(false)
  // Kept here and not in the form, because makeDatasource needs it and the choice then outlasts
  // leaving the page.
  const [kind, setKind] = useState<Kind>('pqb')
  const texts = workspaceManagerTexts()

  useEffect(() => {
    const open = async () => {
      // Only iOS needs the path completed; elsewhere it is used as given.
      const full = platform.os === 'ios' ? await Utility.appendingHomeDirectory(path) : path
      const made = await new Workspace().createObj()
      // If no object was made, this is false too and the message below appears.
      const isThere = (await made?.open(full)) === true
      // Kept even when opening failed, so the page stays usable and later calls still have an
      // object to answer them.
      setWorkspace(made)
      setFile(full)
      setOpen(isThere)
      // Fetches the texts itself instead of using `texts` from the render, so the effect depends
      // on the path alone.
      if (!isThere) await alert.show(workspaceManagerTexts().notOpened)
    }
    void open()
  }, [path])

  const save = async () =>
    alert.show((await workspace?.saveWorkspace()) === true ? texts.saved : texts.notSaved)
  /** Beside the open workspace, and over nothing that is there. */
  const beside = async (name: string, ending: string): Promise<string | undefined> => {
    // With the workspace in /maps, the name roads and the ending kml, this gives /maps/roads.kml,
    // provided fileNameOf leaves the name as it is.
    const wanted = `${parentFolder(file)}/${fileNameOf(name)}.${ending}`
    if (!(await files.exists(wanted))) return wanted
    await alert.show(texts.taken)
    // Undefined tells the callers to stop; the user has already been told why.
    return undefined
  }
  const saveAs = async (name: string) => {
    const wanted = await beside(name, 'ovwu')
    if (!wanted) return
    // Success leads back without a message. On failure the form stays, with the typed name still
    // in it.
    if ((await workspace?.saveWorkspace(wanted)) === true) setPage('main')
    else await alert.show(texts.notSaved)
  }
  const close = async () => {
    // Covers a workspace that never opened as well as a second press after closing.
    if (!isOpen) return
    setOpen((await workspace?.closeWorkspace()) !== true)
    setClosed(true)
  }
  const makeDatasource = async (name: string) => {
    // The kind doubles as the file ending: pqb, kml or geojson.
    const wanted = await beside(name, kind)
    if (!wanted) return
    // These are plain text files put beside the workspace; the workspace is not told of them.
    if (kind !== 'pqb') {
      // Turns a rejected write into false, so that the user gets a message instead of an unhandled
      // rejection.
      const isWritten = await files.write(wanted, emptyFiles[kind]).then(
        () => true,
        () => false,
      )
      // The form stays open either way, whereas a new pqb leads on to the list of datasources.
      return alert.show(isWritten ? texts.made : texts.notMade)
    }
    if ((await workspace?.createDatasource(wanted, EngineType.PQB)) === true) setPage('datasources')
    else await alert.show(texts.notMade)
  }
  const readDatasources = async () => {
    const all = await workspace?.getDatasources()
    return namesIn(await all?.getCount(), (index) => all?.getAlias(index))
  }
  const readMaps = async () => {
    const all = await workspace?.getMaps()
    return namesIn(await all?.getCount(), (index) => all?.get(index))
  }

  const name = lastName(file)
  const go = (next: Page) => () => setPage(next)
  // Functions that are called, not components. They are made anew on each render, so used as
  // components they would be mounted again each time and the forms would lose what was typed.
  const pages: Record<Page, () => ReactNode> = {
    main: () => (
      <ScrollView contentContainerStyle={styles.buttons}>
        <Button title={isClosed ? texts.unnamed : name} onPress={go('info')} />
        <Button title={texts.save} onPress={save} />
        <Button title={texts.saveAs} onPress={go('saveAs')} />
        <Button title={texts.close} onPress={close} />
      </ScrollView>
    ),
    info: () => (
      <ScrollView contentContainerStyle={styles.buttons}>
        <Button title={texts.datasources} onPress={go('datasources')} />
        <Button title={texts.newDatasource} onPress={go('newDatasource')} />
        <Button title={texts.maps} onPress={go('maps')} />
      </ScrollView>
    ),
    saveAs: () => (
      <NameForm hint={texts.saveAsHint} label={texts.name} onSave={saveAs} onCancel={go('main')} />
    ),
    newDatasource: () => (
      <NameForm hint={texts.newHint} label={texts.datasourceName} onSave={makeDatasource}>
        <select
          aria-label={texts.kind}
          value={kind}
          onChange={({ target }) => setKind(target.value as Kind)}
          style={kindStyle}
        >
          {Object.entries(texts.kinds).map(([each, title]) => (
            <option key={each} value={each}>
              {title}
            </option>
          ))}
        </select>
      </NameForm>
    ),
    // What was asked for before the workspace was open is read again.
    datasources: () => <Names key={`datasources ${isOpen}`} icon={icons.datasource} read={readDatasources} />,
    maps: () => <Names key={`maps ${isOpen}`} icon={icons.map} read={readMaps} />,
  }
  // The info page shows the file name up to its first dot: town.old.ovwu gives "town".
  const titles: Record<Page, string> = {
    main: texts.title,
    info: name.split('.')[0],
    saveAs: texts.saveAsTitle,
    newDatasource: texts.newDatasource,
    datasources: texts.datasources,
    maps: texts.maps,
  }
  // Undefined for main, where there is nothing to go back to, and for saveAs, which has its own
  // cancel button.
  const earlier = before[page]
  return (
    <View style={styles.screen}>
      <View style={styles.header}>
        {earlier && (
          <Pressable role="button" aria-label={texts.back} onPress={go(earlier)} style={styles.back}>
            <Icon path={icons.back} size={22} />
          </Pressable>
        )}
        <Text role="heading" numberOfLines={1} style={styles.title}>
          {titles[page]}
        </Text>
      </View>
      {pages[page]()}
    </View>
  )
}

/**
 * Asks for the names one after another, so they stay in the order of their index. An undefined
 * count becomes 0 and gives an empty list; a missing name becomes an empty string but keeps its
 * place.
 */
async function namesIn(count = 0, nameAt: (index: number) => Promise<string | undefined> | undefined) {
  const names: string[] = []
  for (let index = 0; index < count; index++) names.push((await nameAt(index)) ?? '')
  return names
}

function Button({ title, onPress }: { title: string; onPress(): unknown }) {
  // useState calls oneAtATime on the first render and keeps what it returns, so all presses of
  // this button go through the same guard. Called in the body, it would start afresh with each
  // render.
  const [once] = useState(oneAtATime)
  return (
    <Pressable
      role="button"
      onPress={() => void once(onPress)}
      style={({ pressed }) => [styles.button, pressed && styles.held]}
    >
      <Text style={styles.buttonText}>{title}</Text>
    </Pressable>
  )
}

interface FormProperties {
  hint: string
  label: string
  onSave(name: string): unknown
  /**
   * Without it no cancel button is drawn, and the back arrow is the way out.
   */
  onCancel?(): void
  children?: ReactNode
}

function NameForm({ hint, label, onSave, onCancel, children }: FormProperties) {
  // Holds the text exactly as typed. withoutBlanks is applied only on saving, and if nothing is
  // left of the name, onSave is not called.
  const [name, setName] = useState('')
  const texts = workspaceManagerTexts()
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.buttons}>
      <Text style={styles.hint}>{hint}</Text>
      <Text style={styles.label}>{label}</Text>
      <TextInput aria-label={label} value={name} onChangeText={setName} style={styles.input} />
      {children}
      <Button title={texts.save} onPress={() => withoutBlanks(name) && onSave(withoutBlanks(name))} />
      {onCancel && <Button title={texts.cancel} onPress={onCancel} />}
    </ScrollView>
  )
}

/** Read once, when they come on the screen. */
function Names({ icon, read }: { icon: string; read(): Promise<string[]> }) {
  // Undefined means not read yet, an empty array means read and nothing found. Only the second
  // shows the text for an empty list.
  const [names, setNames] = useState<string[]>()
  // biome-ignore lint/correctness/useExhaustiveDependencies: another render brings no other names
  useEffect(() => {
    void read().then(setNames)
  }, [])
  return (
    <ScrollView role="list">
      {names?.map((name) => (
        <View key={name} role="listitem" style={styles.row}>
          <Icon path={icon} size={28} />
          <Text style={styles.name}>{name}</Text>
        </View>
      ))}
      {names?.length === 0 && <Text style={styles.hint}>{workspaceManagerTexts().empty}</Text>}
    </ScrollView>
  )
}

/**
 * A plain style object, since it goes to a DOM select and not to a React Native component.
 */
const kindStyle = {
  ...{ minHeight: 48, paddingInline: 12, fontSize: letters(16) },
  ...{ border: '1px solid #98A3AF', borderRadius: 8, backgroundColor: '#FFFFFF' },
}
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#FFFFFF' },
  header: {
    height: 60,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 54,
    borderBottomWidth: 1,
    borderBottomColor: '#bbbbbb',
  },
  back: {
    position: 'absolute',
    start: 5,
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
  },
  title: { fontSize: letters(18), fontWeight: '700', color: '#1B2430' },
  buttons: { padding: 16, gap: 12 },
  button: {
    minHeight: 48,
    paddingHorizontal: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    backgroundColor: '#EEF3FA',
  },
  held: { backgroundColor: '#D5E2F5' },
  buttonText: { fontSize: letters(16), fontWeight: '600', color: '#1B4FA8' },
  hint: { padding: 8, fontSize: letters(14), color: '#5B6770', textAlign: 'center' },
  label: { fontSize: letters(16), color: '#1B2430', textAlign: 'left' },
  input: {
    minHeight: 48,
    paddingHorizontal: 12,
    fontSize: letters(16),
    borderWidth: 1,
    borderRadius: 8,
    borderColor: '#98A3AF',
  },
  row: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginStart: 15,
    paddingEnd: 15,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: '#bbbbbb',
  },
  name: { fontSize: letters(16), color: '#1B2430', textAlign: 'left' },
})
