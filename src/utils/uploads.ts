import type { UploadItem } from '../types/uploads'
import { splitList } from './text'

/** The addresses of the files that the server holds. Nothing else of an upload is ever sent on. */
export const storedAddresses = (rows: UploadItem[]) =>
  rows.filter(({ status }) => status === 'success').map(({ response, url }) => response?.data ?? url)

export const stillUploading = '图片还在上传，请稍候'
/** An upload also reports when another file was removed meanwhile. */
export const areUploading = (rows: UploadItem[]) =>
  rows.some(({ status }) => status === 'pending' || status === 'uploading')
/** Why files can't be sent on yet; empty when they can. Nobody shall find out later that one is missing. */
export function uploadTrouble(rows: UploadItem[]) {
  if (areUploading(rows)) return stillUploading
  return rows.some(({ status }) => status === 'fail') ? '有图片没有上传成功，请点击重传或删除' : ''
}

/** Pictures that the server holds, as rows of an upload. */
export const storedRows = (addresses: string) =>
  splitList(addresses).map((url): UploadItem => ({
    id: url,
    name: url,
    url,
    type: 'image',
    progress: 100,
    status: 'success',
  }))
