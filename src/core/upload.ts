import type { ApiResponse } from '../types/request'
import { fitForSending } from '../platform/pictures'
import { toast } from '../platform/prompts'
import { baseUrl } from '../platform/settings'
import { parseJson } from '../utils/json'
import { Refusal, expire, sessionToken, type Reply } from './request'
import { topScreen } from './stack'

export const uploadAddress = () => `${baseUrl()}/mall/oss/upload`

export interface UploadOptions {
  fileType?: string
  /** How long the line may stand still, in milliseconds. A large file may take longer than that as a whole. */
  timeout?: number
  /** Whole percents of what has been sent. */
  onProgress?: (percent: number) => void
  /** For a picture: the address of a small copy, before it is sent. */
  onSmall?: (address: string) => void
  action?: string
  header?: Record<string, string>
  formData?: Record<string, string | number>
}

/** The reply to a stored file: `data` is its address. */
export type StoredFile = ApiResponse<string> & { data: string }

/**
 * Stores a file on the server. Ends as other calls do, the user having been told of a failure:
 * `const stored = await payload(uploadFile(file))`.
 */
export async function uploadFile(file: File, options: UploadOptions = {}): Promise<Reply<StoredFile>> {
  const { fileType, timeout = 10000, onProgress, onSmall, action = uploadAddress(), header, formData } = options
  const token = sessionToken()
  const asker = topScreen.value
  const form = new FormData()
  form.append('file', await fitForSending(file, onSmall))
  Object.entries({ ...formData, ...(fileType && { fileType }) }).forEach(([key, value]) => form.append(key, `${value}`))

  // Of the browser's two ways to send, only this one tells how far it has come.
  const call = new XMLHttpRequest()
  call.timeout = timeout
  const start = performance.now()
  call.upload.onprogress = ({ loaded, total }) => {
    // It counts from the start, however late it is set.
    call.timeout = performance.now() - start + timeout
    onProgress?.(Math.round((loaded / total) * 100))
  }
  call.open('POST', action)
  const headers = { ...(token && { Authorization: token }), ...header }
  Object.entries(headers).forEach(([name, value]) => call.setRequestHeader(name, value))
  const ended = new Promise(resolve => (call.onloadend = resolve))
  call.send(form)
  await ended
  // The line has broken or stood still, perhaps halfway through the reply.
  if (!call.status) {
    toast('上传失败')
    throw new Error('上传失败')
  }
  return settle(parseJson(call.responseText, {}), () => expire(token, asker))
}

/** Other than for calls, every code below 400 is a success; but only when it names the stored file. */
function settle(reply: Partial<ApiResponse<string>> & { error?: string }, expired: () => void): Reply<StoredFile> {
  const { code, status, message, error, data } = reply
  if (Number(code) === 401) expired()
  const refused = Number(code) >= 400 || Number(status) >= 400
  if (data && !refused) return reply as StoredFile
  const reason = (refused && (message || error)) || '服务器错误!'
  toast(`上传失败：${reason}`)
  return new Refusal({ ...reply, message: reason })
}
