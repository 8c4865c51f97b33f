import { settings } from '@/constants/settings'
import type { LanguagePack } from '@/language'
import { onlineService, signOnSite } from '@/platform/onlineService'
import { hasTeamService, siteOf } from '@/utils/teamService'
import { agreementPage, helpPage, privacyPage } from './packagedPages'

/** A page that comes with the application, or one on the web; an empty address: this edition has none. */
export type WebPage = { packaged: string } | { address: string }

interface Kind {
  title(texts: LanguagePack): string
  page(language: string, articleId?: string): WebPage
}

/** A page of the sign-on site. Only a team's service has one. */
function signOn(page: string, language: string): WebPage {
  const query = new URLSearchParams({ service: serviceAddress(), language, title: 'above' })
  return { address: hasTeamService() ? `${signOnSite}/${page}?${query}` : '' }
}
function article(id = ''): WebPage {
  const articles = settings.articles || (hasTeamService() && `${onlineService}/articles`)
  return { address: articles ? `${articles}/s/${encodeURIComponent(id)}` : '' }
}
/** As other servers know it. */
const serviceAddress = () => new URL(onlineService, location.href).href

/** What the web page screen can show. The names are those that its callers use. */
export const webPages = {
  offcial: { title: () => 'Orvane', page: () => ({ address: settings.webSite }) },
  protocol: {
    title: ({ Profile }) => Profile.SERVICE_AGREEMENT,
    page: (language) => ({ packaged: agreementPage(language) }),
  },
  Privacy: {
    title: ({ Profile }) => Profile.PRIVACY_POLICY,
    page: (language) => ({ packaged: privacyPage(language) }),
  },
  userHelp: {
    title: ({ Prompt }) => Prompt.INSTRUCTION_MANUAL,
    page: (language) => ({ packaged: helpPage(language) }),
  },
  licences: { title: ({ Profile }) => Profile.LICENSES, page: () => ({ packaged: 'Licences.html' }) },
  orvaneForum: { title: ({ Prompt }) => Prompt.ORVANE_FORUM, page: () => ({ address: siteOf('forum') }) },
  OrvaneGroup: { title: ({ Prompt }) => Prompt.ORVANE_GROUP, page: (_, id) => article(id) },
  orvaneKnown: { title: ({ Prompt }) => Prompt.ORVANE_KNOW, page: (_, id) => article(id) },
  Register: {
    title: ({ Profile }) => Profile.REGISTER,
    page: (language) => signOn('phoneregister', language),
  },
  password: {
    title: ({ Profile }) => Profile.RESET_PASSWORD,
    page: (language) => signOn('password', language),
  },
  OrvaneOnlineProtocal: {
    title: ({ Profile }) => Profile.SERVICE_AGREEMENT,
    page: (language) => signOn(language === 'CN' ? 'agreement.html' : 'agreement_en.html', language),
  },
  GISAcademy: { title: ({ Find }) => Find.GIS_ACADEMY, page: () => ({ address: siteOf('academy') }) },
} satisfies Record<string, Kind>

export type WebPageType = keyof typeof webPages
