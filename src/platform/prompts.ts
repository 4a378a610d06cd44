import { closeDialog, closeToast, showConfirmDialog, showLoadingToast, showToast } from 'vant'
import 'vant/es/toast/style'
import 'vant/es/dialog/style'
import { addLayer } from './layers'

/**
 * A short message, above what a page offers in its middle and clear of the keyboard; with the mask nothing can be touched
 * while it shows.
 */
export const toast = (title = '提示', duration = 2000, mask = false) =>
  void showToast({ message: title, duration, forbidClick: mask, wordBreak: 'break-word', position: 'top' })

/** Shows until `loaded`, or for so many milliseconds. */
export const showLoading = (title = '加载中...', mask = true, duration = 0) =>
  void showLoadingToast({ message: title, duration, forbidClick: mask })
export const loaded = () => closeToast()

interface Question {
  title: string
  content: string
  confirmText?: string
  /** Empty: a tap beside the question refuses. */
  cancelText?: string
}
let cancelQuestion = () => {}

/** The system's own question: resolves when confirmed, rejects with false otherwise. A new one takes the place of the last. */
export const modalConfirm = ({ title, content, confirmText = '确定', cancelText = '取消' }: Question) =>
  new Promise<true>((resolve, reject) => {
    cancelQuestion()
    const buttons = {
      confirmButtonText: confirmText,
      cancelButtonText: cancelText,
      showCancelButton: !!cancelText,
      closeOnClickOverlay: !cancelText,
    }
    const answered = showConfirmDialog({ title, message: content, ...buttons, closeOnPopstate: false })
    cancelQuestion = () => {
      closeDialog()
      closed()
      reject(false)
    }
    const closed = addLayer(cancelQuestion)
    answered.then(() => resolve(true), cancelQuestion).finally(closed)
  })
