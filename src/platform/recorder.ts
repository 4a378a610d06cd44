/** The microphone. */
export interface Recording {
  stop(): void
  /** The recorded sound, once it has ended: by `stop`, or by itself when it had become as large as allowed. */
  ended: Promise<{ file: File; full: boolean }>
}

/** The first is played by every phone. */
const types = ['audio/mp4;codecs=mp4a.40.2', 'audio/webm']

/** Begins to record; rejects where there is no microphone, or none is allowed. */
export async function record(maximumSize: number): Promise<Recording> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  const recorder = new MediaRecorder(stream, { mimeType: types.find(type => MediaRecorder.isTypeSupported(type)) })
  const pieces: Blob[] = []
  let size = 0
  let full = false
  let ending = false
  /** A recording has at least its first sound: a quick second tap waits for it. */
  const stop = () => {
    ending = true
    if (size && recorder.state !== 'inactive') recorder.stop()
  }
  recorder.ondataavailable = ({ data }) => {
    pieces.push(data)
    size += data.size
    if (recorder.state === 'inactive') return
    full = size >= maximumSize
    if (full || ending) stop()
  }
  const ended = new Promise<{ file: File; full: boolean }>(resolve => {
    recorder.onstop = () => {
      stream.getTracks().forEach(track => track.stop())
      const [type] = recorder.mimeType.split(';')
      const name = `录音.${type === 'audio/mp4' ? 'm4a' : 'webm'}`
      resolve({ file: new File(pieces, name, { type }), full })
    }
  })
  recorder.start(250)
  return { stop, ended }
}
