import { note, pretend } from './pretend'

export const Sounds = {
  ErrorLectura: 'media/ErrorLectura.mp3',
  CargaCorrecta: 'media/CargaCorrecta.mp3',
  ErrorCarga: 'media/ErrorCarga.mp3',
  PartidaCargada: 'media/PartidaCargada.mp3',
  PartidaNoDisponible: 'media/PartidaNoDisponible.mp3',
  ErrorCargaPartida: 'media/ErrorCargaPartida.mp3',
} as const

export interface SoundOptions {
  volume?: number
  playbackRate?: number
  /** Starts anew, also when it is playing already. */
  interrupt?: boolean
}

/** One sound at a time in the whole app. */
export interface Sound {
  play(url: string, options?: SoundOptions): void
  pause(): void
  stop(): void
  release(): void
}

let globalAudio: HTMLAudioElement | undefined

function createAudio({ volume = 1, playbackRate = 1 }: SoundOptions) {
  const audio = document.body.appendChild(document.createElement('audio'))
  // Each load puts the rate back to the default one.
  return Object.assign(audio, { hidden: true, preload: 'auto', volume, defaultPlaybackRate: playbackRate })
}

const inBrowser: Sound = {
  play(url, options = {}) {
    globalAudio ??= createAudio(options)
    if (!globalAudio.src.endsWith(url)) globalAudio.src = url
    if (options.interrupt ?? true) globalAudio.load()
    globalAudio.play().catch(() => {}) // Refused by the web view, or cut off by the next sound.
  },
  pause: () => globalAudio?.pause(),
  stop: () => globalAudio?.load(),
  release() {
    globalAudio?.remove()
    globalAudio = undefined
  },
}

const pretended: Sound = {
  ...inBrowser,
  play(url, options) {
    note('sound', url)
    inBrowser.play(url, options)
  },
}

export const sound = pretend ? pretended : inBrowser
