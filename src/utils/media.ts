import type { UploadItem } from '../types/uploads'

/** What a stored file is, as far as the end of its address tells. */
export function mediaType(address: string): UploadItem['type'] {
  const [, ending = ''] = /\.(\w+)(?:[?#]|$)/.exec(address) ?? []
  if (/^(mp4|m4v|mov|webm)$/i.test(ending)) return 'video'
  return /^(mp3|m4a|aac|wav|ogg|amr|weba)$/i.test(ending) ? 'audio' : 'image'
}
