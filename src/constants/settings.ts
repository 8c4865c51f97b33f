import { version } from '../../package.json'
import { publishers } from './publishers'

/**
 * What differs from one edition of the application to the next: addresses, accounts, numbers. None of it is secret.
 * An empty address means that this edition has no such service.
 */
export const settings = {
  webSite: '',
  forum: '',
  academy: '',
  articles: '',
  /** Where the online service gives mail addresses to accounts that have none, such as "accounts.example.org". Nobody reads them. */
  accountMailDomain: '',
  /** The account that publishes the lists of articles. */
  articlePublisher: publishers.articles,

  /** The account that publishes the sample data. */
  sampleDataPublisher: publishers.samples,
  /** The account that publishes the films of weather for the camera's picture. */
  weatherPublisher: 'quorvi.weather',
  speechId: { android: '', ios: '' },

  version: `V${version}`,
  serviceHotline: '',
  sales: { number: '', extension: '' },
  copyright: '© Orvane',
}
