import type { Procedimientos } from '../procedure'

export const procedimientos: Procedimientos = {}
