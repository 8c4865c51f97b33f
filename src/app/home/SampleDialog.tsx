/*
 * Asks whether to fetch a module's sample data and, once it has arrived, shows it or says where to
 * find it. Confirming starts the download and closes the dialog at once, so the fetch and the
 * welcome after it outlive the component. Both answers go through close(), which stores the wish
 * for no further reminders before it tells the parent. The parent owns the visibility; only the
 * state of the checkbox lives here.
 */
import { useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { Dialog } from '@/components'
import { look } from '@/components/look'
import { ChunkType } from '@/constants/ChunkType'
import { words } from '@/language'
import { network } from '@/platform/network'
import { ToolbarDispatcher } from '@/screens/map/toolbar/ToolbarDispatcher'
import { setIgnoreDownload, store } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { fetchSample, type SampleOffer } from '../samples/sampleData'

/** Shows a scene where none is open yet. What is on the screen stays: whoever has begun something isn't torn away. */
async function welcome({ name, moduleKey }: SampleOffer): Promise<void> {
  const isScene = moduleKey === ChunkType.MAP_3D
  // Free means that the user is still in the scene module the sample belongs to, its toolbox
  // exists and no workspace is open.
  const isFree = isScene && GLOBAL.Type === moduleKey && GLOBAL.toolBox && !GLOBAL.openWorkspace
  // Only a truthy answer ends here. If openScene is absent or doesn't succeed, the message below
  // still tells that the data have come.
  if (isFree && (await ToolbarDispatcher.getParams().openScene?.(name))) return
  const { Prompt, Map_Main_Menu } = words()
  const { START, START_OPEN_SENCE, START_OPEN_MAP } = Map_Main_Menu
  // The hint names the path through the start menu, with the entry for scenes or for maps. Without
  // a toolbox it is left out and the message ends after the download's success.
  const way = GLOBAL.toolBox ? `\n${START} › ${isScene ? START_OPEN_SENCE : START_OPEN_MAP}` : ''
  Toast.show(`${name} ${Prompt.DOWNLOAD_SUCCESSFULLY}${way}`, { duration: 5000 })
}

/** Offers a module's sample data. Until the application starts anew, "No reminder" holds for both answers. */
export function SampleDialog({ offer, onClose }: { offer: SampleOffer; onClose(): void }) {
  const [isLastTime, setLastTime] = useState(false)
  const { Prompt, Profile } = words()
  const { icon_nav_imove, icon_select, icon_none } = getPublicAssets().common

  function close() {
    // The offer's id is stored only if the box is ticked at this moment; ticking alone changes
    // nothing outside the dialog.
    if (isLastTime) void store.dispatch(setIgnoreDownload({ id: offer.id }))
    onClose()
  }
  function download() {
    // Without a network neither the fetch nor close() runs, so the parent isn't told to close and
    // a ticked box isn't stored.
    if (!network.isReachable()) return Toast.show(Prompt.NO_NETWORK)
    // Not awaited, so that the dialog needn't stay for the whole download. A fetch that answers
    // false brings no welcome.
    void fetchSample(offer).then((isDone) => (isDone ? welcome(offer) : undefined))
    close()
  }
  // The size is turned from bytes into megabytes with two decimals: 5242880 reads 5.00MB, while a
  // missing or zero size reads 0MB.
  return (
    <Dialog
      type="modal"
      backHide
      defaultVisible
      confirmBtnTitle={Prompt.DOWNLOAD}
      cancelBtnTitle={Prompt.CANCEL}
      confirmAction={download}
      cancelAction={close}
    >
      <View style={styles.header}>
        <Text role="heading" style={[styles.title, { fontSize: size.fontSize.fontSizeXl }]}>
          {Prompt.DOWNLOAD_DATA}
        </Text>
        <Pressable
          role="button"
          aria-label={Profile.SAMPLEDATA}
          onPress={() => {
            // Leaving for the samples is neither of the two answers: it calls onClose directly, so
            // a ticked box isn't stored.
            onClose()
            NavigationService.navigate('SampleMap')
          }}
          style={styles.button}
        >
          <Image source={icon_nav_imove} style={styles.icon} />
        </Pressable>
      </View>
      <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>{offer.name}</Text>
      <Text style={[styles.text, styles.quiet, { fontSize: size.fontSize.fontSizeMd }]}>
        {offer.size ? `${(offer.size / 1024 / 1024).toFixed(2)}MB` : '0MB'}
      </Text>
      <Pressable
        role="checkbox"
        aria-checked={isLastTime}
        onPress={() => setLastTime(!isLastTime)}
        style={styles.check}
      >
        <Image source={isLastTime ? icon_select : icon_none} style={styles.mark} />
        <Text style={[styles.quiet, { fontSize: size.fontSize.fontSizeMd }]}>{Prompt.NO_REMINDER}</Text>
      </Pressable>
    </Dialog>
  )
}

const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', paddingLeft: 52, paddingTop: 6 },
  title: { flex: 1, color: look.ink, fontWeight: '600', textAlign: 'center' },
  button: { width: 52, height: 48, alignItems: 'center', justifyContent: 'center' },
  icon: { width: 26, height: 26 },
  text: { paddingHorizontal: 20, color: look.ink, textAlign: 'center' },
  quiet: { color: look.quiet },
  check: {
    minHeight: 52,
    gap: 8,
    paddingHorizontal: 20,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  mark: { width: 24, height: 24 },
})
