import type { AxiosError } from 'axios'

/** The client has this too, but importing it would bring the whole client into the start. */
export const isAxiosError = (error: unknown): error is AxiosError =>
  (error as AxiosError | null | undefined)?.isAxiosError === true
