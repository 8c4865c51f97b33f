/*
 * Walks through the pages of the program in French and Arabic and collects, at four screen sizes,
 * the texts that can't be read whole. The routes are trees of control names taken from the
 * language pack, and a walker follows them by pressing, looking and going back. Findings are
 * gathered instead of thrown, so one run lists all the pages at fault when the test compares them
 * with an empty object. The order of the sizes matters, because the walker goes on in the last
 * one.
 */
import * as AR from '../src/language/AR'
import * as FR from '../src/language/FR'
import type { LanguagePack } from '../src/language/LanguagePack'
import { App } from './fixtures/app'
import { befriend } from './fixtures/befriend'
import { cutOff } from './fixtures/cutOff'
import { back, choose } from './fixtures/home'
import { shortRows } from './fixtures/shortRows'
import { test as base, expect, type SiteMap } from './fixtures/siteMap'
import { begin, register } from './fixtures/team'

/** Beside a team's service, which brings more pages. */
const test = base.extend<{ app: App; map: SiteMap }>({
  // Replaces the usual fixture with one that talks to the service named in the environment. What
  // follows the use call runs after the test and fails it if the program has reported faults.
  app: async ({ context }, use, testInfo) => {
    const app = new App(context, testInfo, process.env.QUORVI_TEAM ?? '')
    await use(app)
    expect(app.faults).toEqual([])
  },
})
test.use({ contextOptions: { reducedMotion: 'reduce' } })

const sizes = [
  { width: 1280, height: 800 },
  { width: 320, height: 568 },
  { width: 844, height: 390 },
  { width: 390, height: 844 },
]
/** Names that somebody gave may be broken anywhere. */
const isName = (text: string) => /^torn: .*(_EXAMPLE|@|Ann_)/.test(text)

/** The controls that lead to a page, with ">" between them, and the ways on from there. */
type Way = string | [to: string, ways: Way[]]

/**
 * Follows trees of ways through the program and remembers what was cut off on each page.
 */
class Walk {
  /** Page by page, what can't be read whole. */
  readonly found: Record<string, string[]> = {}

  constructor(private readonly app: App) {}

  /**
   * Looks at the current page in each size and leaves the screen at 390 by 844, the last of them.
   */
  async look(where: string): Promise<void> {
    for (const size of sizes) {
      await this.app.page.setViewportSize(size)
      // A clean look ends the loop at once; otherwise there are up to five. Faults that are gone
      // by the third look are not noted, so late drawing doesn't count.
      let faults: string[] = []
      // A busy machine draws what is new later.
      for (let looks = 0; looks === 0 || (faults.length > 0 && looks < 5); looks++)
        faults = [
          ...(await cutOff(this.app.page, 0.02)).filter((fault) => !isName(fault)),
          // On a wide one, lists end before the edges.
          ...(size.width < 400 ? await shortRows(this.app.page) : []),
        ]
      // The key joins page and width, as in "map at 320", and holds the faults of the last look.
      if (faults.length > 0) this.found[`${where} at ${size.width}`] = faults
    }
  }

  /**
   * Goes depth first: press, look, follow the further ways, then return to where the way began.
   * The path grows on the way down, so a page B reached from A is noted under /A/B.
   */
  async through(ways: readonly Way[], from = ''): Promise<void> {
    for (const way of ways) {
      const [to, further] = typeof way === 'string' ? [way, []] : way
      // For "Menu>Settings" both controls are pressed, but the page is looked at just once, after
      // the second.
      const steps = to.split('>')
      for (const step of steps) await this.app.press(this.app.control(step).first())
      await this.app.settled()
      await this.look(`${from}/${to}`)
      await this.through(further, `${from}/${to}`)
      // A tab leads on by itself, and some panels close when the device is turned.
      if (!(await this.canPress(steps[0]!))) await back(this.app)
    }
  }

  /**
   * Tells whether a control is there and not covered by something else, such as an open panel.
   */
  private async canPress(name: string): Promise<boolean> {
    // This doesn't wait for controls to appear; the answer is about the page as it stands.
    const controls = await this.app.control(name).all()
    return (
      controls.length > 0 &&
      controls[0]!.evaluate((control) => {
        // Must come first: elementFromPoint finds nothing outside the visible area, and the answer
        // would be false for a control that is merely scrolled away.
        control.scrollIntoView({ block: 'nearest' })
        const { x, y, width, height } = control.getBoundingClientRect()
        return control.contains(document.elementFromPoint(x + width / 2, y + height / 2))
      })
    )
  }
}

/**
 * The ways on an open map. They are built from the language pack because controls are found by
 * their visible names, which differ in each language.
 */
const mapWays = ({
  Map_Label,
  Map_Settings,
  Map_Main_Menu,
  Map_Attribute,
  ...texts
}: LanguagePack): Way[] => [
  Map_Main_Menu.START,
  Map_Main_Menu.OPEN,
  Map_Main_Menu.PLOTS,
  Map_Main_Menu.THEME,
  Map_Main_Menu.TOOLS,
  [Map_Label.LAYER, [`${texts.Application.MENU} Wells`]],
  [Map_Label.ATTRIBUTE, [Map_Attribute.ATTRIBUTE_FIELD_ADD]],
  [
    Map_Label.SETTING,
    [
      [Map_Settings.BASIC_SETTING, [Map_Settings.ROTATION_ANGLE]],
      [Map_Settings.RANGE_SETTING, [Map_Settings.CURRENT_VIEW_BOUNDS]],
      [
        Map_Settings.COORDINATE_SYSTEM_SETTING,
        [[Map_Settings.COPY_COORDINATE_SYSTEM, [Map_Settings.FROM_FILE]]],
      ],
      texts.Profile.SETTING_LOCATION_DEVICE,
    ],
  ],
]

/**
 * The ways from the home screen. An empty list after a name means the same as the name alone.
 */
const homeWays = ({ Profile, Navigator_Label, Application, Prompt, Find }: LanguagePack): Way[] => [
  [
    `${Application.MENU}>${Navigator_Label.RIGHT_TOP_SETTING}`,
    [Profile.SETTING_SUGGESTION_FEEDBACK, `${Profile.SETTING_ABOUT}Quorvi${Profile.SETTING_ABOUT_AFTER}`],
  ],
  `${Application.MENU}>${Profile.SETTING_LANGUAGE}`,
  [`${Profile.MY_ACCOUNT}>${Navigator_Label.LEFT_TOP_LOG}`, []],
  [Navigator_Label.EXPLORE, [Prompt.PUBLIC_MAP, Find.PUBLIC_DATA, Find.ONLINE_COWORK]],
  Navigator_Label.FRIENDS,
  [
    Navigator_Label.PROFILE,
    [
      Profile.IMPORT,
      [Profile.DATA, ['Site']],
      ...[Profile.MARK, Profile.MAP, Profile.SCENE, Profile.BASEMAP, Profile.SYMBOL, Profile.TEMPLATE],
      ...[Profile.COLOR_SCHEME, Profile.AIMODEL],
    ],
  ],
]

/**
 * The ways that need another person. The friend is passed in because the name is made at
 * registration and is itself a control in the list.
 */
const peopleWays = (
  { Friends, Profile, Application, Navigator_Label }: LanguagePack,
  friend: string,
): Way[] => [
  [
    Navigator_Label.FRIENDS,
    [
      [Friends.MESSAGES, [Friends.NOTIFICATION]],
      Friends.GROUPS,
      [Friends.FRIENDS, [[friend, [Application.MORE, Profile.SETTINGS]]]],
      `${Application.MENU}>${Friends.ADD_FRIENDS}`,
      `${Application.MENU}>${Friends.NEW_GROUP_CHAT}`,
    ],
  ],
  [Navigator_Label.PROFILE, [Profile.MY_SERVICE]],
  `${Navigator_Label.HOME}>${Profile.MY_ACCOUNT}>${Profile.SWITCH_ACCOUNT}`,
]

for (const [language, name, texts] of [
  ['FR', 'Français', FR],
  ['AR', 'العربية', AR],
] as const) {
  test(`no text is cut off on a phone, however narrow or low, in ${language}`, async ({ app, map }) => {
    const { Map_Module, Map_Label, Prompt, Find } = texts
    const walk = new Walk(app)
    await map.make({ language, wells: 3, module: 'MAP_THEME', withHeights: true }, Map_Module.MAP_THEME)
    // Starting this module brings up a prompt, which has to go before the bare map can be looked
    // at.
    await app.tap(Prompt.CANCEL)
    await walk.look('map')
    await app.page.setViewportSize({ width: 844, height: 390 })
    // The parent of the toolbar is measured, as it is the box that the scale bar must not run
    // into.
    const tools = app.page.getByRole('toolbar').and(app.inReach).locator('..')
    const startOfTools = async () => (await tools.boundingBox())!.x
    const { x, width } = (await map.scale.boundingBox())!
    // Asked repeatedly, as the layout may still be settling after the turn. A scale bar at 10 with
    // a width of 100 needs tools that begin beyond 114.
    await expect.poll(startOfTools, 'the scale bar ends before the tools').toBeGreaterThan(x + width + 4)
    // The walk expects the upright phone that each look leaves behind.
    await app.page.setViewportSize({ width: 390, height: 844 })
    await walk.through(mapWays(texts))
    await app.tap(Map_Label.MAP)
    await map.back(Find.BACK)
    await expect(app.control(Map_Module.MAP_THEME)).toBeVisible()
    await walk.look('home')
    await walk.through(homeWays(texts))
    expect(walk.found).toEqual({})
  })

  test(`nor is any beside friends, in ${language}`, async ({ app }) => {
    // Both accounts have to exist before they can become friends, but neither waits for the other.
    const [ann, bo] = await Promise.all([register('Ann'), register('Bo')])
    await befriend(ann, bo)
    await begin(app, ann)
    // The program still speaks English here; after Save the ways are found by the texts of the
    // chosen language.
    await choose(app, 'Language')
    await app.tap(name)
    await app.tap('Save')
    const walk = new Walk(app)
    await walk.through(peopleWays(texts, bo.name))
    expect(walk.found).toEqual({})
  })
}
