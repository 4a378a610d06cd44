/** Pictures and films over the whole screen. */
import { showImagePreview } from 'vant'
import 'vant/es/image-preview/style'
import { addLayer } from './layers'
import { toast } from './prompts'

export function previewPictures(images: string[], startPosition = 0) {
  const preview = showImagePreview({
    images,
    startPosition,
    closeable: true,
    closeOnPopstate: false,
    // The arrow looks up `closed` only when the preview closes; naming it directly here would
    // throw, as it is declared further down.
    onClose: () => closed(),
  })
  const closed = addLayer(() => preview?.close())
}

export function playVideo(src: string) {
  const stage = document.createElement('div')
  stage.role = 'dialog'
  stage.style.cssText = 'position:fixed;inset:0;z-index:4000;background:#000'
  const film = stage.appendChild(document.createElement('video'))
  film.style.cssText = 'width:100%;height:100%'
  const leave = stage.appendChild(Object.assign(document.createElement('button'), { textContent: '关闭' }))
  leave.style.cssText = 'position:absolute;top:var(--safe-top);right:0;padding:12px 16px;color:#fff'

  const close = () => {
    closed()
    film.pause()
    stage.remove()
  }
  // `close` calls what this returns, so the layer is added before the button or an error can run
  // it.
  const closed = addLayer(close)
  leave.onclick = close
  // The stage covers the whole screen, so it goes before the message comes.
  film.onerror = () => {
    close()
    toast('视频无法播放')
  }
  // The address is set last, when `onerror` is already listening for a film that fails to load.
  Object.assign(film, { src, controls: true, autoplay: true, playsInline: true })
  document.body.append(stage)
}
