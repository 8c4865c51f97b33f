import { type ComponentType, type ReactNode, useRef, useState } from 'react'
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native'
import { type ArState, type ArViewProps, OMap } from '@/bridge/EngineBridge'
import { Button, ChooseNumber, Container, Dialog, type DialogHandle } from '@/components'
import { useBackKey } from '@/components/useBackKey'
import { quietly, useRead } from '@/components/useRead'
import { words } from '@/language'
import { askForCamera } from '@/platform/camera'
import { letters } from '@/platform/letters'
import { isMotionAllowed } from '@/platform/motion'
import { orientation } from '@/platform/orientation'
import { isolated } from '@/utils/isolated'
import { usePageFocus } from '@/utils/navigation/page'
import { AskSouth } from './AskSouth'
import { phoneHeight } from './phoneHeight'
import { whyNoPicture } from './whyNoPicture'

interface ArPageProps {
  title: string
  /** Shows the camera's picture and what stands in it. */
  view: ComponentType<ArViewProps>
  /** Without tracking, the picture follows the position. */
  walking?: boolean
  /** What a finger does in the picture. */
  hint?: string
  /** Of the header, and of the device's back key. */
  back(): void
  /** The session is there, or has ended. */
  onAr?(state: ArState): void
  /** What stands here lies on the earth: a user whose device has no compass is asked to look south, and does so now. */
  onSouth?(): void
  bottomBar?: ReactNode
  /** Lies over the picture. */
  children?: ReactNode
}

/**
 * A page that shows things in the camera's picture. It says what the device lacks, begins anew after the device has ended
 * it, and lets the user set what the device can't find out. The camera goes back to the map by itself.
 */
export function ArPage({
  title,
  view: Picture,
  walking,
  hint,
  back,
  onAr,
  onSouth,
  bottomBar,
  children,
}: ArPageProps) {
  const [state, setState] = useState<ArState>({})
  const [attempt, setAttempt] = useState(0)
  const [eye, , setEye] = useRead(() => phoneHeight.get(), [], quietly("Nobody knows the phone's height"))
  const [isInFront, setInFront] = useState(true)
  useBackKey(isInFront, back)
  usePageFocus(
    () => {
      setInFront(true)
      void OMap.setDynamicviewsetVisible(false)
      void orientation.lock('PORTRAIT')
    },
    () => {
      setInFront(false)
      void OMap.setDynamicviewsetVisible(true)
      orientation.unlock()
    },
  )

  const south = useRef<DialogHandle>(null)
  const confirmSouth = () => {
    south.current?.setDialogVisible(false)
    onSouth?.()
  }
  const hear = (next: ArState) => {
    setState(next)
    onAr?.(next)
    if (next.kind && !next.hasCompass) south.current?.setDialogVisible(true)
  }
  const begin = async () => {
    // The picture comes up too long after the tap for phones that ask their user in it.
    const ask = state.fault === 'camera_denied' ? askForCamera : isMotionAllowed
    await ask().catch(() => undefined)
    setState({})
    setAttempt(attempt + 1)
  }
  const setHeight = (metres: number) => {
    setEye(metres)
    void phoneHeight.set(metres)
  }
  return (
    <Container showFullInMap headerProps={{ title, backAction: back }} bottomBar={bottomBar}>
      <View style={styles.page}>
        {eye !== undefined && (
          <Picture
            key={attempt}
            role="application"
            aria-label={title}
            tabIndex={0}
            eye={eye}
            walking={walking}
            onAr={hear}
          />
        )}
        {state.kind && (
          <View style={styles.top}>
            {Boolean(hint) && <Text style={[styles.chip, styles.text]}>{hint}</Text>}
            {state.kind === 'sensors' && <Height metres={eye ?? 0} onChange={setHeight} />}
          </View>
        )}
        {state.kind && children}
        {onSouth && <AskSouth ref={south} onConfirm={confirmSouth} />}
        {state.fault && <Fault fault={state.fault} begin={() => void begin()} />}
        {!state.kind && !state.fault && (
          <ActivityIndicator
            size="large"
            color={white}
            style={styles.cover}
            role="progressbar"
            aria-label={words().Prompt.LOADING}
          />
        )}
      </View>
    </Container>
  )
}

function Fault({ fault, begin }: { fault: NonNullable<ArState['fault']>; begin(): void }) {
  const { Prompt, Application } = words()
  return (
    <View role="alert" style={[styles.cover, styles.notice]}>
      <Text style={styles.text}>{whyNoPicture(fault)}</Text>
      <Button title={fault === 'ar_untouched' ? Prompt.BEGIN : Application.TRY_AGAIN} onPress={begin} />
    </View>
  )
}

/** Without tracking, all lengths grow with the height of the phone above the ground. */
function Height({ metres, onChange }: { metres: number; onChange(metres: number): void }) {
  const dialog = useRef<DialogHandle>(null)
  const chosen = useRef(metres)
  const { AR_FLAT_GROUND, AR_PHONE_HEIGHT } = words().Application
  return (
    <>
      <Pressable
        role="button"
        onPress={() => dialog.current?.setDialogVisible(true)}
        style={[styles.chip, styles.button]}
      >
        <Text style={styles.text}>{`${AR_FLAT_GROUND} ${isolated(`${metres.toFixed(2)} m`)}`}</Text>
      </Pressable>
      <Dialog
        ref={dialog}
        type="modal"
        title={AR_PHONE_HEIGHT}
        confirmBtnTitle={words().Prompt.CONFIRM}
        cancelBtnTitle={words().Prompt.CANCEL}
        confirmAction={() => {
          dialog.current?.setDialogVisible(false)
          onChange(chosen.current)
        }}
      >
        <View style={styles.steps}>
          <ChooseNumber
            unit="m"
            defaultValue={metres}
            minValue={0.3}
            maxValue={3}
            commonDifference={0.05}
            getValue={(value) => {
              chosen.current = value
            }}
          />
        </View>
      </Dialog>
    </>
  )
}

const white = '#FFFFFF'
const styles = StyleSheet.create({
  page: { flex: 1, overflow: 'hidden', backgroundColor: '#1B1E24' },
  top: {
    position: 'absolute',
    top: 12,
    left: 12,
    right: 12,
    gap: 8,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  chip: {
    maxWidth: 480,
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderRadius: 18,
    overflow: 'hidden',
    backgroundColor: 'rgba(24, 24, 24, 0.7)',
  },
  button: { minHeight: 44, justifyContent: 'center', borderWidth: 1, borderColor: white },
  text: { fontSize: letters(16), lineHeight: letters(22), textAlign: 'center', color: white },
  cover: { position: 'absolute', inset: 0 },
  notice: {
    padding: 32,
    gap: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#1B1E24',
  },
  steps: { minHeight: 72, paddingHorizontal: 20, flexDirection: 'row' },
})
