/** Stored files as a user meets them: pictures and films over the whole screen, one recording at a time. */
import { watch } from 'vue'
import { inApp } from '../platform/presence'
import { playVideo, previewPictures } from '../platform/preview'
import { playing, playSound, stopSound } from '../platform/sound'
import type { UploadItem } from '../types/uploads'
import { topScreen } from './stack'

type MediaFile = Pick<UploadItem, 'id' | 'url' | 'type'>

/** Shows or plays a file. From a picture a finger moves on to the others; a second tap stops a recording. */
export function openMedia(file: MediaFile, all: MediaFile[]) {
  if (file.type === 'audio') return playing.value === file.id ? stopSound() : playSound(file.id, file.url)
  if (file.type === 'video') {
    stopSound()
    return playVideo(file.url)
  }
  const pictures = all.filter(({ type }) => type === 'image')
  previewPictures(
    pictures.map(({ url }) => url),
    pictures.indexOf(file),
  )
}

// A recording belongs to the page on which it was started.
watch([topScreen, inApp], stopSound)
