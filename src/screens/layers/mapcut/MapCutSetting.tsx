/*
 * Collects a target and options for several layers at once and hands them over on confirming.
 * Ticks and values are kept apart: a tick says whether something is set at all, the value says to
 * what. Choosing a target leads to the MapCutDS page and back, and the panel is hidden meanwhile.
 * The parent applies the result to its selected layers.
 */
import { type RefObject, useState } from 'react'
import { Switch } from 'react-native'
import { type PopViewHandle, TextBtn } from '@/components'
import { words } from '@/language'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { color } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { cutOptions } from './CutListItem'
import { CutPanel, TickedRow } from './CutPanel'
import type { CommonSetting, CutOption } from './cutLayers'

interface MapCutSettingProps {
  panel: RefObject<PopViewHandle | null>
  aliases: string[]
  configAction(setting: CommonSetting): void
}

/**
 * The values to start with. Their keys are also the first ticks, and the target is not among them:
 * confirming at once sets the three options and leaves each layer its own target.
 */
const usual: Record<CutOption, boolean> = { inRangeStatus: true, eraseStatus: false, exactCutStatus: true }

/** Sets the target and the options of all selected layers at once. Only what is ticked is set. */
export function MapCutSetting({ panel, aliases, configAction }: MapCutSettingProps) {
  const [target, setTarget] = useState<string>()
  const [ticked, setTicked] = useState<ReadonlySet<string>>(new Set(Object.keys(usual)))
  const [values, setValues] = useState(usual)
  const texts = words().Map_Main_Menu
  // The alias chosen here, or else the first on offer. With neither, the button shows the text for
  // a new datasource and `confirm` sets no target.
  const shown = target ?? aliases[0] ?? ''
  // Makes a new set each time, since React would take the same set, changed in place, for no
  // change.
  const tick = (key: string) => (isTicked: boolean) =>
    setTicked((last) => new Set(isTicked ? [...last, key] : [...last].filter((each) => each !== key)))

  function chooseTarget() {
    panel.current?.setVisible(false)
    // A target chosen earlier may be a new name that `aliases` doesn't hold, so it is added to the
    // offer; the set drops it if it is there already.
    NavigationService.navigate('MapCutDS', {
      data: [...new Set([...aliases, ...(target ? [target] : [])])],
      cb(alias) {
        // Going back gives no alias. The earlier target and its tick then stay, and the panel
        // returns either way.
        if (alias) {
          setTarget(alias)
          // Whoever picks a target wants it set; without the tick `confirm` would leave it out.
          tick('target')(true)
        }
        panel.current?.setVisible(true)
      },
    })
  }
  function confirm() {
    // With erasing unticked, just `inRangeStatus` and `exactCutStatus` are passed on, and
    // `withSetting` leaves each layer's erase option alone. An option that is ticked but switched
    // off is passed as false.
    const options = Object.entries(values).filter(([option]) => ticked.has(option))
    configAction({ ...Object.fromEntries(options), ...(ticked.has('target') && shown && { target: shown }) })
  }
  return (
    <CutPanel panel={panel} title={texts.TOOLS_UNIFIED_SETTING} onConfirm={confirm}>
      <TickedRow
        title={texts.TOOLS_TARGET_DATASOURCE}
        isTicked={ticked.has('target')}
        onTick={tick('target')}
        right={
          <TextBtn btnText={shown ? datasourceTitle(shown) : texts.NEW_DATASOURCE} btnClick={chooseTarget} />
        }
      />
      {cutOptions.map(([option, title]) => (
        <TickedRow
          key={option}
          title={texts[title]}
          isTicked={ticked.has(option)}
          onTick={tick(option)}
          right={
            <Switch
              aria-label={texts[title]}
              value={values[option]}
              onValueChange={(value) => setValues((last) => ({ ...last, [option]: value }))}
              trackColor={{ false: color.bgG, true: color.switch }}
              thumbColor={color.white}
            />
          }
        />
      ))}
    </CutPanel>
  )
}
