import { http } from '@/platform/http'
import { onlineService, signOnSite } from '@/platform/onlineService'

const asOthersKnowIt = () => new URL(onlineService, globalThis.location.href).href
export const loginPage = () =>
  `${signOnSite}/login?service=${encodeURIComponent(`${asOthersKnowIt()}/shiro-cas`)}`
export const registerPage = () =>
  `${signOnSite}/phoneregister?service=${encodeURIComponent(asOthersKnowIt())}`

/** A form of the sign-on site: what has to go back with it, and what the site says about the last one. */
export interface SignOnPage {
  hidden: Record<string, string>
  /** Empty: nothing to complain about. */
  complaint: string
}

/** The fields of a form: a record, or its text as JSON or as browsers send it. */
export const formFields = (form: Record<string, string> | string): Record<string, string> =>
  typeof form !== 'string'
    ? form
    : form.startsWith('{')
      ? JSON.parse(form)
      : Object.fromEntries(new URLSearchParams(form))

/**
 * Presses a button of the form with which people register: one asks for a code, the other registers. `page` is what the site
 * has answered last.
 */
export async function pressRegister(
  button: '_eventId_send' | '_eventId_register',
  fields: Record<string, string>,
  page?: SignOnPage,
  headers?: Record<string, string>,
): Promise<SignOnPage> {
  const { execution = '', [button]: name = '' } = (page ?? (await signOnPage(registerPage()))).hidden
  return signOnPage(registerPage(), { ...fields, execution, [button]: name }, headers)
}

/** Fetches a form of the sign-on site, or sends one that is filled. Rejects when the site doesn't answer with a page of its own. */
export async function signOnPage(
  address: string,
  form?: Record<string, string>,
  headers?: Record<string, string>,
): Promise<SignOnPage> {
  const method = form ? 'POST' : 'GET'
  const answer = await http.send(address, { method, form, headers, withSession: true })
  if (!answer.ok) throw new Error(`The sign-on site answers ${answer.status}`)
  const page = new DOMParser().parseFromString(await answer.text(), 'text/html')
  const inputs = [...page.querySelectorAll('input[name]')]
  if (inputs.length === 0) throw new Error('This is no page of the sign-on site')
  return {
    hidden: Object.fromEntries(
      inputs.map((input) => [input.getAttribute('name'), input.getAttribute('value') ?? '']),
    ),
    complaint: [...page.querySelectorAll('.sso_tip_block')].map((block) => block.textContent ?? '').join(''),
  }
}
