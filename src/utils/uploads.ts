import type { UploadItem } from '../types/uploads'

/** The addresses of the files that the server holds. Nothing else of an upload is ever sent on. */
export const storedAddresses = (rows: UploadItem[]) =>
  rows.filter(({ status }) => status === 'success').map(({ response, url }) => response?.data ?? url)
