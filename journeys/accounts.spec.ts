/*
 * Journeys through everything about accounts, played in a browser: registering, logging in and
 * out, sharing a device, changed passwords and the pages that the service shows in a frame. Most
 * run against a team's service, where register creates a person and begin, logIn or fillLogin
 * brings that person into the application. One runs without such a service and logs in to a portal
 * instead. Routes, the offline switch and a false clock create the awkward moments.
 */
import { forgottenPassword } from '../service/forgottenPassword.mjs'
import { type App, test as alone } from './fixtures/app'
import { agree, back, choose } from './fixtures/home'
import { MapScreen } from './fixtures/mapScreen'
import { portalPassword } from './fixtures/portalServer'
import { begin, expect, fillLogin, logIn, register, test } from './fixtures/team'

/** Whatever the browser keeps for the application besides files. */
const allRecords = (app: App) =>
  app.page.evaluate(async () => {
    // Turns the events of a database request into a promise.
    const done = <Answer>(request: IDBRequest<Answer>) =>
      new Promise<Answer>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result)
        request.onerror = () => reject(request.error)
      })
    // Spreading copies the entries into plain objects, which JSON can write.
    const records: unknown[] = [{ ...localStorage }, { ...sessionStorage }]
    for (const { name = '' } of await indexedDB.databases()) {
      // Without a version number the database opens as it is and nothing is upgraded.
      const database = await done(indexedDB.open(name))
      for (const store of database.objectStoreNames)
        records.push(await done(database.transaction(store).objectStore(store).getAll()))
      // A connection left open would block the application from upgrading or deleting this
      // database.
      database.close()
    }
    // One text, so that a test can look for a word wherever it may be stored.
    return JSON.stringify(records)
  })

/** Leaves "Field" in the list of data, and then the list. */
async function makeDatasource(app: App): Promise<void> {
  await app.tap('Menu')
  await app.tap('Create Datasource')
  await app.field().fill('Field')
  await app.tap('Confirm')
  // The name has to be in the list before the screen is left, or the next step could overtake the
  // creation.
  await expect(app.control('Field')).toBeVisible()
  await back(app)
}

test.describe('on a device that keeps the application', () => {
  // The restart without a network needs the service worker, which then delivers the application.
  test.use({ serviceWorkers: 'allow' })

  test('registers, logs in with the right password only, and stays so without a network', async ({ app }) => {
    await app.open()
    await agree(app)
    await app.tap('My Account')
    await app.tap('Registration')
    // The time makes the name new in each run, since an account of the same name may be left from
    // the last one. The space and the ë test names beyond plain letters.
    const name = `Zoë ${Date.now().toString(36)}`
    const fill = (field: string, text: string) => app.page.getByLabel(field, { exact: true }).fill(text)
    await fill('Please enter your username', name)
    await fill('Please enter your real name', 'Zoë')
    await fill('Please enter your company', 'Town')
    // \W also removes the ë and the space: "Zoë m1abc" becomes "Zom1abc".
    await fill('Please enter your email', `${name.replace(/\W/g, '')}@town.example`)
    await fill('Please enter your password', 'rain and mud')
    // The time has thirteen digits; without the first two, eleven remain, as in a mobile number.
    await fill('Please enter your mobile number', String(Date.now()).slice(2))
    await app.tap('Get Code')
    await expect(app.page.getByRole('status').filter({ hasText: 'code' })).toBeVisible()
    await app.picture('register')
    // A wrong code comes first. The refusal must leave the form filled in, since afterwards only
    // the code is entered anew.
    await fill('Please enter your code', '000')
    await app.tap('Register')
    await app.says(/code/)
    await fill('Please enter your code', process.env.QUORVI_TEAM_CODE ?? '')
    await app.tap('Register')
    await app.says('Registered Successfully')

    await app.tap('My Account')
    await app.tap('Log in')
    await fill('phone number/email/nickname', name)
    // The same start as the right password but another end, and the refusal doesn't tell which of
    // name and password was wrong.
    await fill('Please enter your password', 'rain and mist')
    await app.tap('Login')
    await app.says('Account not exist or password error')
    await app.picture('login')
    await fill('Please enter your password', 'rain and mud')
    await app.tap('Login')
    await app.tap('Profile')
    await expect(app.control(name)).toBeVisible()

    expect(await app.files.list(`Quorvi/User/${name}/DefaultData`)).toContain('Workspace_EN/')
    // Finding the name proves that the search reaches the place where the account is kept; only
    // then does the missing password in the next line mean anything.
    expect(await allRecords(app)).toContain(name)
    expect(await allRecords(app)).not.toContain('rain and mud')

    await app.tap('Home')
    await choose(app, 'Setting')
    await app.tap('Suggestion Feedback')
    await app.tap('Other Problems')
    await app.field('Please provide detailed problems and suggestion').fill('Bigger buttons for gloves')
    await app.field('Contact Way').fill('In the yard')
    await app.tap('Submit')
    await app.says('Submit Succeed')
    await app.picture('feedback')

    // The promise "ready" can resolve while the worker is still activating. Going offline before
    // it has finished could leave the restart with nothing to load.
    await expect
      .poll(() => app.page.evaluate(async () => (await navigator.serviceWorker.ready).active?.state))
      .toBe('activated')
    await app.offline()
    await app.restart()
    await app.tap('Profile')
    await expect(app.control(name)).toBeVisible()
    await app.tap(name)
    await app.picture('personal')
    await app.tap('Switch Account')
    await app.tap('Add Account')
    await app.tap('Forgot password?')
    // This page comes from the service, so without a network a message has to take its place.
    await expect(app.page.getByText("This page can't be loaded")).toBeVisible()
  })
})

test('who came when nothing could be written has the starting data after the next start', async ({
  app,
  context,
}) => {
  const ann = await register('Ann')
  await app.open()
  await agree(app)
  // With the list of starting files cut off, the login succeeds but its folder can't be filled.
  await context.route('**/defaults/files.json', (route) => route.abort())
  await logIn(app, ann)
  await context.unrouteAll()
  // The list can be reached again, so this start has to make up for what the login couldn't do.
  await app.restart()
  const given = () => app.files.list(`Quorvi/User/${ann.name}/DefaultData`)
  await expect.poll(given).toContain('Workspace_EN/')
})

test('who logs out in a dead spot is out at the service once there is a network', async ({ app }) => {
  const ann = await register('Ann')
  await begin(app, ann)
  // Asked from within the page, so that the browser's own cookies go along: the service itself
  // tells whether it still knows the session.
  const hasSession = () =>
    app.page.evaluate(async () => (await fetch('/online/web/mycontent/datas.rjson')).ok)
  // Without this check, the false at the end could also come from a session that never existed.
  expect(await hasSession()).toBe(true)
  await app.tap('Profile')
  await app.tap(ann.name)
  await app.offline()
  await app.tap('Log out')
  await app.tap('Yes')
  await expect(app.control('Login')).toBeVisible()
  await app.offline(false)
  // Nobody taps anything more: the logout has to reach the service by itself once the network is
  // back.
  await expect.poll(hasSession).toBe(false)
})

test('whoever logs in for the first time reads where the work from before is, and finds it there', async ({
  app,
}) => {
  const ann = await register('Ann')
  await app.open()
  await agree(app)
  await app.tap('Profile')
  await app.tap('Data')
  // Made before anyone logs in, so it belongs to the device and not to Ann.
  await makeDatasource(app)
  await app.tap('Home')
  await logIn(app, ann)
  await app.tap('Profile')
  await app.tap('Data')
  await expect(app.page.getByText('What you did without an account is still on this device')).toBeVisible()
  await app.picture('where the work is')
  await back(app)
  await app.tap(ann.name)
  await app.tap('Log out')
  await app.tap('Yes')
  await app.tap('Profile')
  await app.tap('Data')
  // After the logout the earlier work shows again: logging in has neither moved nor deleted it.
  await expect(app.control('Field')).toBeVisible()
})

test('two people share a tablet: each has data of their own, and comes back by a tap @tablet', async ({
  app,
}) => {
  const [ann, bob] = [await register('Ann'), await register('Bob')]
  // Waits for the heading, because a count of zero further down would also be met by a list that
  // hasn't opened yet.
  const data = async () => {
    await app.tap('Data')
    await expect(app.page.getByRole('banner').filter({ hasText: 'Data' }).last()).toBeVisible()
  }
  await begin(app, ann)
  await app.tap('Profile')
  await data()
  await makeDatasource(app)

  await app.tap('Switch Account')
  await app.tap('Add Account')
  await fillLogin(app, bob)
  await app.tap('Profile')
  await expect(app.control(bob.name)).toBeVisible()
  await data()
  await expect(app.control('Field')).toHaveCount(0)
  await back(app)

  await app.tap('Switch Account')
  // One tap and no password: Ann's login is still kept on the device.
  await app.tap(ann.name)
  await app.tap('Profile')
  await data()
  await expect(app.control('Field')).toBeVisible()
  await back(app)

  await app.tap('Switch Account')
  await app.tap(`Menu: ${ann.name}`)
  await app.tap('Delete Account')
  await expect(app.control(ann.name)).toHaveCount(0)
  await expect(app.control(bob.name)).toBeVisible()
  await back(app)
  // Ann was the one in use, so deleting her account leaves nobody logged in. Bob stays in the list
  // but isn't chosen in her place.
  await expect(app.control('Login')).toBeVisible()
})

alone('without a service of the team, a portal can be logged in to', async ({ app }) => {
  const portal = process.env.QUORVI_PORTAL ?? ''
  const fill = (field: string, text: string) => app.page.getByLabel(field, { exact: true }).fill(text)
  await app.open()
  await agree(app)
  await app.tap('My Account')
  await expect(app.control('Registration')).toHaveCount(0)
  await app.tap('Log in')
  await expect(app.control('Online')).toHaveCount(0)
  // Everything from the first slash on is cut off: "host:9000/portal" would become "host:9000",
  // where no portal answers.
  await fill('Please enter server address', portal.replace(/\/.*/, ''))
  await app.tap('Next')
  await app.says('Failed to connect')
  await fill('Please enter server address', portal)
  await app.tap('Next')
  // The portal is reached over plain http, so the application asks before any password is typed.
  await expect(app.page.getByRole('dialog').last()).toContainText('no encrypted connection')
  await app.picture('unsafe portal')
  await app.tap('Yes')
  await fill('Please enter user name', 'cy')
  await fill('Please enter your password', 'guessed')
  await app.tap('Login')
  await app.says('Account not exist or password error')
  await fill('Please enter your password', portalPassword('cy'))
  await app.tap('Login')
  await app.tap('Profile')
  await expect(app.control('cy')).toContainText('Zandor')
  await app.tap('cy')
  await app.tap('Log out')
  await app.tap('Yes')
  await app.tap('Profile')
  await expect(app.control('Login')).toBeVisible()
})

test('whose password was changed is out as soon as the open map is closed, and saved', async ({ app }) => {
  const ann = await register('Ann')
  const map = new MapScreen(app)
  await begin(app, ann)
  // The promise runs its function at once, so refuse is the real resolver before anything can call
  // it; the empty function only gives the variable a type and a value.
  let refuse = () => {}
  const isOver = new Promise<void>((resolve) => {
    refuse = resolve
  })
  const login = '**/online/sso/login*'
  // Fetching the login form passes through, but sending it is held until the test calls refuse. So
  // the restart happens with the old login, and the refusal comes at a chosen moment.
  await app.context.route(login, async (route) => {
    if (route.request().method() === 'GET') return route.continue()
    await isOver
    const body = '<input name="lt"><p class="sso_tip_block">account not exist or password error</p>'
    await route.fulfill({ contentType: 'text/html', body })
  })
  await app.restart()
  await map.open('Thematic Map')
  // Sample data is offered.
  await app.tap('Cancel')
  await app.tap('Layer')
  const ground = app.control('Visible Sentinel-2 cloudless')
  await app.press(ground)
  await expect(ground).not.toBeChecked()
  // Only now, with a map open and a layer switched off, does the service refuse the password.
  refuse()
  // The flag s lets the pattern run across line breaks in the message.
  await app.says(/Login expired.*until what you have begun here is finished/s)
  await map.return()
  await map.back()
  await app.tap('Save')
  await app.says('Saved Successfully')
  // The logout was put off until the map was saved and closed, and is announced now.
  await app.says('Login expired')

  // From here on the real service answers again, and the password is still valid there.
  await app.context.unroute(login)
  await logIn(app, ann)
  await map.open('Thematic Map')
  await app.tap('Cancel')
  await app.tap('Layer')
  // The layer is still off, so the change was saved among Ann's data before she was logged out.
  await expect(ground).not.toBeChecked()
})

test('who sets a new password is in with it at once, and a device with the old one is out and stays quiet', async ({
  app: tablet,
  second: phone,
}) => {
  const ann = await register('Ann')
  // Has to come before the application opens: timers that it sets earlier would follow the real
  // time and not runFor.
  await tablet.context.clock.install()
  await begin(tablet, ann)

  await phone.open()
  await agree(phone)
  await phone.tap('My Account')
  await phone.tap('Log in')
  await phone.tap('Forgot password?')
  const form = phone.page.frameLocator('iframe')
  const send = async (code: string, password: string) => {
    await form.getByLabel('Username, e-mail').fill(ann.name)
    await form.getByLabel('One-time code').fill(code)
    await form.getByLabel('New password').fill(password)
    await form.getByRole('button', { name: 'Reset password' }).tap()
  }
  // Both code and password are wrong here, and the length is complained about first. The next try
  // is long enough, so only the code is left to refuse.
  await send('123', 'mud')
  await expect(form.getByRole('alert')).toHaveText('A password needs at least eight characters.')
  await send('123', 'mud and rain')
  await expect(form.getByRole('alert')).toContainText('the code is wrong')
  await phone.picture('refused form')
  await back(phone)
  await phone.tap('Forgot password?')
  // Makes the code directly in the service's data folder, as the command "password" of the team's
  // host does.
  await send(await forgottenPassword(process.env.QUORVI_TEAM_DATA ?? '', ann.name), 'mud and rain')
  await expect(form.getByRole('status')).toContainText('changed')
  await phone.tap('Back')

  // Counts only the attempts to log in that the tablet makes after the password has changed.
  const logins: string[] = []
  tablet.page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().includes('/sso/login')) logins.push(request.url())
  })
  await tablet.context.clock.runFor(61_000)
  await tablet.says('Login expired')
  // More than three further minutes pass without another attempt: one refusal is enough for the
  // tablet to stop trying the old password.
  await tablet.context.clock.runFor(200_000)
  expect(logins).toHaveLength(1)
  await fillLogin(phone, { ...ann, password: 'mud and rain' })
})

test('on a page that leads to another one, the arrow goes back and the cross closes', async ({ app }) => {
  await app.open()
  await agree(app)
  await app.tap('My Account')
  await app.tap('Log in')
  await app.tap('Register')
  const page = app.page.frameLocator('iframe')
  // Follows the link inside the frame and waits for the arrow, which shows that the application
  // has noticed the second page.
  const read = async () => {
    await page.getByRole('link').tap()
    await expect(app.control('Page back')).toBeVisible()
  }
  // The field for the code is on the first page, and the cross is gone again because there is
  // nothing left to skip.
  const isBack = async () => {
    await expect(page.getByLabel('Code of your team')).toBeVisible()
    await expect(app.control('Close')).toHaveCount(0)
  }
  await read()
  await app.tap('Page back')
  await isBack()
  await read()
  // The application's ordinary way back must do the same as the arrow here: one page back, with
  // the frame still open.
  await back(app)
  await isBack()
  await read()
  await app.tap('Close')
  // The cross closes the whole frame from the second page, without stopping at the first.
  await expect(app.page.locator('iframe')).toHaveCount(0)
  await back(app)
  await expect(app.control('My Account')).toBeVisible()
})
