/*
 * Describes the bottom bar as a small state machine: each key stands for a page with its buttons
 * and perhaps a pageAction that puts the engine into the matching tap mode. Buttons and engine
 * listeners move between the pages with bar.goto. The picked record is kept by the bar, not here,
 * and adding reads it back from there.
 */
import { getThemeAssets } from '@/assets'
import type { BottomBarButton, BottomBarProps } from '@/components/BottomBar'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import type { Placeable } from './placeables'

type Pages = Record<string, { data: BottomBarButton[]; pageAction?: () => void }>

/** The steps by which things are placed, moved and deleted. A page that isn't among them has no buttons. */
export function placementPages(thing: Placeable): BottomBarProps['getData'] {
  // Words and icons are read at each call, so pages follow a changed language or theme.
  return (key, bar) => {
    const { ADD, Edit, DELETE } = words().Analyst_Labels
    const texts = words().Map_Main_Menu
    const icons = getThemeAssets().ar
    const back = (to: string): BottomBarButton => ({
      key: to,
      label: words().Application.PAGE_BACK,
      image: icons.icon_ar_back_white,
    })
    // The resting state: taps do nothing and the plane is hidden. Pages reached after ADD, DELETE,
    // SELECT or MODIFY use it to end that mode.
    const still = () => {
      thing.setTapAction('NONE')
      thing.setPlaneVisible(false)
    }
    const toMain = () => bar.goto('main')
    const pages: Pages = {
      main: {
        data: [
          {
            key: thing.picking,
            title: ADD,
            image: icons.icon_add_white,
            // The record must be stored before the move, as the buttons of "add" take it from
            // bar.getData().
            action: () =>
              thing.pick((record) => {
                bar.addData(record)
                bar.goto('add')
              }),
          },
          { key: 'modify', title: Edit, image: icons.edit_white },
          {
            key: 'delete',
            title: DELETE,
            image: icons.icon_delete_white,
            action() {
              Toast.show(words().Application[thing.prompts.remove])
              thing.setTapAction('DELETE')
            },
          },
        ],
        pageAction: still,
      },
      add: {
        data: [
          back('main'),
          {
            key: 'addAtCurrent',
            title: texts.MAP_AR_ADD_TO_CURRENT_POSITION,
            image: icons.collect_point_normal,
            // The bar returns to "main" without waiting for the engine; a failure is told later by
            // tellNotPlaced.
            action() {
              thing.addHere(bar.getData())
              toMain()
            },
          },
          {
            key: 'addAtPlane',
            title: texts.MAP_AR_ADD_TO_PLANE,
            image: icons.icon_action3d,
            // The bar goes back to "main" only when the engine reports the thing as added. The
            // page "addAtPlane" has no pageAction, so it leaves the ADD mode set here in force.
            action() {
              thing.setTapAction('ADD')
              thing.choose(bar.getData())
              thing.setPlaneVisible(true)
              thing.onAdd(toMain)
            },
          },
        ],
        pageAction: still,
      },
      addAtPlane: { data: [back(thing.backFromPlane)] },
      modify: {
        data: [back('main')],
        // Here a tap selects instead of placing, so the plane is hidden. The bar moves on when the
        // engine reports a tapped thing.
        pageAction() {
          Toast.show(words().Application[thing.prompts.modify])
          thing.setTapAction('SELECT')
          thing.onTap(() => bar.goto('modify_selected'))
          thing.setPlaneVisible(false)
        },
      },
      modify_selected: {
        data: [
          back('modify'),
          {
            key: 'modifyToCurrent',
            title: texts.MAP_AR_MOVE_TO_CURRENT_POSITION,
            image: icons.collect_point_normal,
            action() {
              thing.moveHere()
              toMain()
            },
          },
          { key: 'modifyToPlane', title: texts.MAP_AR_MOVE_TO_PLANE, image: icons.icon_action3d },
        ],
        pageAction: still,
      },
      modifyToPlane: {
        data: [back('modify_selected')],
        // The thing selected before is moved by the next tap on the plane, and onModify then leads
        // back to "main".
        pageAction() {
          thing.setTapAction('MODIFY')
          thing.setPlaneVisible(true)
          thing.onModify(toMain)
        },
      },
    }
    // Looks at own keys only: a key such as "toString" would otherwise find an inherited function
    // instead of a page.
    return Object.hasOwn(pages, key) ? pages[key]! : { data: [] }
  }
}
