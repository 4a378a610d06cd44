import type { ApiResponse } from './request'

/** A file that a user collects in a form. Records keep lists of these as JSON text. */
export interface UploadItem {
  id: string
  name: string
  /** The local file, then the stored file's address. */
  url: string
  type: 'image' | 'video' | 'audio'
  /** 0 to 100 */
  progress: number
  status: 'pending' | 'uploading' | 'success' | 'fail'
  /** Its `data` is the stored file's address. */
  response?: ApiResponse<string>
}
