import type { LineaExpedicion, OrdenCarga } from '@tillora/common/sales/expedicion'
import { unansweredWrites } from '@/composables/useErpCall'
import { linesWithout } from './draft'

/** Whether a new order with any of these lines has been sent, and has no answer yet. */
export const areLinesSent = (lineas: LineaExpedicion[]) =>
  unansweredWrites<OrdenCarga>('ordenCarga', 'ordenCarga:new').some(
    ({ sent }) => linesWithout(lineas, sent.Lineas ?? []).length < lineas.length,
  )
