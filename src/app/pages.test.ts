import { expectTypeOf, test } from 'vitest'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { PageName, Pages } from '@/utils/navigation/pages'

type Lost = { [Name in PageName]: [Pages[Name]] extends [never] ? Name : never }[PageName]

test('the type check knows pages by name, and what they need', () => {
  const { goBack, navigate, reset } = NavigationService
  navigate('LayerManager', { type: 'MAP_EDIT' })
  // @ts-expect-error: a misspelled page
  navigate('LayerManger')
  // @ts-expect-error: a misspelled page to go back from
  goBack('LayerManger')
  // @ts-expect-error: a misspelled parameter
  navigate('LayerManager', { typ: 'MAP_EDIT' })
  // @ts-expect-error: one that is needed is missing
  navigate('ManageFriend')
  // @ts-expect-error: a page that reads no parameters
  navigate('LanguageSetting', { language: 'EN' })
  // @ts-expect-error: only one of both does without any
  navigate(Math.random() > 2 ? 'ManageFriend' : 'LayerManager')

  reset(1, [{ name: 'Tabs' }, { name: 'LayerManager', params: { type: 'MAP_EDIT' } }])
  // @ts-expect-error: a misspelled parameter of a page to begin with
  reset(0, [{ name: 'LayerManager', params: { typ: 'MAP_EDIT' } }])

  // A page named here isn't exported by its file: mend its name in the table, or say with `shows` what the file calls it.
  expectTypeOf<Lost>().toBeNever()
})
