import { getLanguage } from '@/language'
import type { Check } from './names'

/** Whether a text is the address of a web page, whole and of nothing but http or https, as pages get opened by it. */
export function isLegalURL(url: string, language = 'CN'): Check {
  const isWebPage =
    /^\s*https?:\/\//i.test(url) && URL.canParse(url) && /^([\w-]+\.)+[\w-]+$/.test(new URL(url).hostname)
  return isWebPage
    ? { result: true }
    : { result: false, error: getLanguage(language).Prompt.ERROR_INFO_INVALID_URL }
}

/** Whether a text is an IP address with a port of three or four digits. */
export function checkIpPort(text: string): boolean {
  if (!/^\d+\.\d+\.\d+\.\d+:\d{3,4}$/.test(text)) return false
  const [address] = text.split(':')
  return address.split('.').every((part) => Number(part) < 256)
}
