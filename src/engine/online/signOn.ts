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
