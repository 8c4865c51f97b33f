import { agree } from './fixtures/home'
import { expect, test } from './fixtures/team'

test.describe('on a device that keeps the application', () => {
  test.use({ serviceWorkers: 'allow' })

  test('registers, logs in with the right password only, and stays so without a network', async ({ app }) => {
    await app.open()
    await agree(app)
    await app.tap('My Account')
    await app.tap('Registration')
    const name = `Zoë ${Date.now().toString(36)}`
    const fill = (field: string, text: string) => app.page.getByLabel(field, { exact: true }).fill(text)
    await fill('Please enter your username', name)
    await fill('Please enter your real name', 'Zoë')
    await fill('Please enter your company', 'Town')
    await fill('Please enter your email', `${name.replace(/\W/g, '')}@town.example`)
    await fill('Please enter your password', 'rain and mud')
    await fill('Please enter your mobile number', String(Date.now()).slice(2))
    await app.tap('Get Code')
    await expect(app.page.getByRole('status').filter({ hasText: 'code' })).toBeVisible()
    await app.picture('register')
    await fill('Please enter your code', '000')
    await app.tap('Register')
    await app.says(/code/)
    await fill('Please enter your code', process.env.QUORVI_TEAM_CODE ?? '')
    await app.tap('Register')
    await app.says('Registered Successfully')

    await app.tap('My Account')
    await app.tap('Log in')
    await fill('phone number/email/nickname', name)
    await fill('Please enter your password', 'rain and mist')
    await app.tap('Login')
    await app.says('Account not exist or password error')
    await app.picture('login')
    await fill('Please enter your password', 'rain and mud')
    await app.tap('Login')
    await app.tap('Profile')
    await expect(app.control(name)).toBeVisible()

    await expect
      .poll(() => app.page.evaluate(async () => (await navigator.serviceWorker.ready).active?.state))
      .toBe('activated')
    await app.offline()
    await app.restart()
    await app.tap('Profile')
    await expect(app.control(name)).toBeVisible()
    await app.tap(name)
    await app.picture('personal')
  })
})
