/** The pages that come with the application are written in Chinese and in English. */
const inTwoLanguages = (name: string) => (language: string) =>
  `${name}_${language === 'CN' ? 'CN' : 'EN'}.html`

export const agreementPage = inTwoLanguages('OrvaneUserServiceAgreement')
export const privacyPage = inTwoLanguages('OrvaneUserPrivacyPolicy')
export const helpPage = inTwoLanguages('QuorviHelp')
