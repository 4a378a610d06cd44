import { defineStore } from 'pinia'

interface ModalInfo {
  title: string
  content: string
  showCancel?: boolean
  cancelText?: string
}

/** The one confirm dialog, which the page on top draws. A newer question replaces an open one. */
export const useModalStore = defineStore('modal', {
  state: () => ({
    show: false,
    info: { title: '', content: '', showCancel: true } as ModalInfo,
    resolve: () => {},
    reject: () => {},
  }),
  actions: {
    SET_SHOW(show: boolean) {
      this.show = show
    },
    SET_INFO(info: ModalInfo) {
      this.info = info
    },
    SET_PROMISE({ resolve, reject }: { resolve: () => void; reject: () => void }) {
      Object.assign(this, { resolve, reject })
    },
    showModal({ title, content, showCancel, cancelText }: ModalInfo) {
      this.SET_INFO({ title, content, showCancel: showCancel ?? true, cancelText })
      this.SET_SHOW(true)
      return new Promise<boolean>(answer => {
        this.SET_PROMISE({ resolve: () => answer(true), reject: () => answer(false) })
      })
    },
    closeModal() {
      this.SET_SHOW(false)
      // The texts stay until the dialog has faded, unless the next question is asked by then.
      setTimeout(() => this.show || this.SET_INFO({ title: '', content: '', showCancel: this.info.showCancel }), 200)
    },
  },
})

/** Asks the user; true when he confirms. */
export const showConfirmModal = (info: ModalInfo) => useModalStore().showModal(info)
export const closeConfirmModal = () => useModalStore().closeModal()

/** The question before a record that has passed its audit is changed, with what rests until it has passed again. */
export const changeQuestion = (pauses?: string) =>
  `该信息已审核通过，修改后将重新审核，${pauses ? `审核通过前${pauses}，` : ''}是否继续？`
