declare global {
  interface Window {
    /** The events that the widgets of a test page have sent, in order. */
    heard?: string[]
  }
}

export const hear = (...parts: unknown[]) => void (window.heard ??= []).push(parts.map(String).join(' '))
