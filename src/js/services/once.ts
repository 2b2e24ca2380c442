declare const once: unique symbol

/** The reply of an operation that creates, moves or books something at each call. Its write does not compile without `counts`. */
export type Once<Reply> = Reply & { readonly [once]?: never }

/** Makes the compiler turn down a plain call of such an operation. */
export type Repeatable<Reply> = [Reply] extends [never]
  ? unknown
  : typeof once extends keyof Reply
    ? 'This write counts at each call: give `counts`'
    : unknown
