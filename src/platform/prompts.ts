import { closeToast, showConfirmDialog, showLoadingToast, showToast } from 'vant'
import 'vant/es/toast/style'
import 'vant/es/dialog/style'

/** A short message; with the mask nothing can be touched while it shows. */
export const toast = (title = '提示', duration = 2000, mask = false) =>
  void showToast({ message: title, duration, forbidClick: mask, wordBreak: 'break-word' })

/** Shows until `loaded`, or for so many milliseconds. */
export const showLoading = (title = '加载中...', mask = true, duration = 0) =>
  void showLoadingToast({ message: title, duration, forbidClick: mask })
export const loaded = () => closeToast()

interface Question {
  title: string
  content: string
  confirmText?: string
  cancelText?: string
}
/** The system's own question: resolves when confirmed, rejects with false otherwise. */
export const modalConfirm = ({ title, content, confirmText = '确定', cancelText = '取消' }: Question) =>
  showConfirmDialog({ title, message: content, confirmButtonText: confirmText, cancelButtonText: cancelText }).then(
    () => true as const,
    () => Promise.reject(false),
  )
