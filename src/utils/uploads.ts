import type { UploadItem } from '../types/uploads'

/** The addresses of the files that the server holds. Nothing else of an upload is ever sent on. */
export const storedAddresses = (rows: UploadItem[]) =>
  rows.filter(({ status }) => status === 'success').map(({ response, url }) => response?.data ?? url)

/** Pictures that the server holds, as rows of an upload. */
export const storedRows = (addresses: string) =>
  addresses
    .split(',')
    .filter(Boolean)
    .map((url): UploadItem => ({ id: url, name: url, url, type: 'image', progress: 100, status: 'success' }))
