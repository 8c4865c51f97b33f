/** The team's own service, where the host of the application runs one: accounts, shared data, chat. */
export const onlineService = '/online'
/** Its web root, and where people register, log in and change their password. */
export const onlineWeb = `${onlineService}/web`
export const signOnSite = `${onlineService}/sso`
