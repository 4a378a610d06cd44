/** What differs from one installation of the app to another. */

/** The platform server's address; empty when the app is served by the server itself. */
export const proBaseUrl: string = import.meta.env.VITE_SERVER ?? ''
export const baseUrl = () => proBaseUrl

export const appTitle = '朔棠集'
export const mainColor = '#E03E36'
export const logo = '/static/logo.png'

/** Where the app runs in any browser: shared links and the codes on posters lead there. */
export const website: string = import.meta.env.VITE_WEBSITE ?? (proBaseUrl || location.origin)
/** The address that opens a page of the app in a browser. */
export const pageAddress = (url: string) => `${website}/#${url}`

/** The platform's page of agreements; `postId` chooses one. */
export const agreementUrl: string = import.meta.env.VITE_AGREEMENTS ?? `${proBaseUrl || location.origin}/agreements`
/** The platform's mini program, which takes payments and shows shared goods. */
export const miniProgramId: string = import.meta.env.VITE_MINI_PROGRAM ?? ''
/** Who answers as customer service; without the setting the administrator of the local server. */
export const serviceAccount = Number(import.meta.env.VITE_SERVICE_ACCOUNT ?? 1033)
/** The app's id in the App Store. */
export const appStoreId: string = import.meta.env.VITE_APP_STORE_ID ?? ''
/** Who draws pictures of maps: an address with `{latitude}` and `{longitude}` in it. Without one there are none. */
export const mapPictureUrl: string = import.meta.env.VITE_MAP_PICTURE ?? ''
/** The form in which workmen and administrators keep notes about a user. */
export const contactArchiveTemplateId: string =
  import.meta.env.VITE_CONTACT_ARCHIVE ?? '5f2a9c0d7b3e4816a0c4d2e1f8b76935'
