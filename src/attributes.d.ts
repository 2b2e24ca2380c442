import 'vue'

declare module 'vue' {
  /** Attributes that any component passes on to its root element. Every other one must be a prop. */
  interface ComponentCustomProps {
    id?: unknown
    role?: string
    /** Also lets a component pass that is given listeners and nothing else. */
    [attribute: `data-${string}`]: unknown
  }
}
