/** A browser's stand-in for leaving the app: a page over it, which gives control back when it is closed. */
import { addLayer } from './layers'
import { inApp } from './presence'
import { baseUrl } from './settings'

/**
 * Resolves with what the page answered, or undefined when it was just closed. A page that says it is ready is told
 * the login, where there is one to tell.
 */
export const openPanel = <T>(path: string, title: string, token?: string) =>
  new Promise<T | undefined>(resolve => {
    const panel = document.createElement('div')
    panel.role = 'dialog'
    panel.style.cssText = 'position:fixed;inset:0;z-index:4000;display:flex;flex-direction:column;background:#fff'
    const bar = panel.appendChild(document.createElement('header'))
    bar.style.cssText = 'display:flex;align-items:center;height:44px;padding:0 16px;border-bottom:1px solid #eee'
    bar.appendChild(Object.assign(document.createElement('b'), { textContent: title })).style.flex = '1'
    const leave = bar.appendChild(Object.assign(document.createElement('button'), { textContent: '关闭' }))
    leave.style.cssText = 'height:44px;padding:0 8px'
    const frame = panel.appendChild(document.createElement('iframe'))
    frame.style.cssText = 'flex:1;border:0'
    frame.src = baseUrl() + path
    // The second tap of a double tap would be felt inside.
    frame.style.pointerEvents = 'none'
    setTimeout(() => (frame.style.pointerEvents = ''), 500)

    const close = (result?: T) => {
      window.removeEventListener('message', hear)
      closed()
      panel.remove()
      inApp.value = true
      resolve(result)
    }
    const hear = ({ source, data }: MessageEvent) => {
      if (source !== frame.contentWindow || data?.source !== 'mini-program') return
      if (data.type === 'close') close(data.result)
      if (data.type === 'ready' && token !== undefined)
        frame.contentWindow!.postMessage({ source: 'app', token }, window.location.origin)
    }
    window.addEventListener('message', hear)
    const closed = addLayer(() => close())
    leave.onclick = () => close()
    document.body.append(panel)
    inApp.value = false
  })
