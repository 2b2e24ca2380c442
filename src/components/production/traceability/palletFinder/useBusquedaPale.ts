/*
 * Looks a pallet up by barcode or serial number and hands it over if it has stock. The mode picks
 * an entry that joins the request with its texts, so both ways share one path of checks and
 * alerts. The file also types the event that carries the pallet found, or what was entered.
 */
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callObtenePalePorCodigoDeBarras,
  callObtenePalePorNumeroDeSerie,
} from '@/js/services/traceability/paletizado/pales'

/**
 * These values are the keys of `BUSQUEDAS`, so a new mode needs an entry there as well.
 */
export const modosLectura = { CODIGO: 'Codigo', NUMEROSERIE: 'ns' } as const
export type ModoLectura = (typeof modosLectura)[keyof typeof modosLectura]

/** Offline, only what was entered. */
export type PaleEstablecido = UnidadContenedora | { CodigoBarrasPale: string } | { NumeroSerie: string }

declare module '@/js/event-bus' {
  interface EventBusEvents {
    PCBuscadorPaleConfeccionado_paleEstablecido: PaleEstablecido
  }
}

const alertar = (texto: string) => BkNotification.Alert(texto, t('common.error'))

/** Finds one pallet that is in stock, or tells why not. */
export function useBusquedaPale(conExistencias: boolean, conPedido: boolean) {
  const { readAction } = useErpCall()

  const BUSQUEDAS = {
    Codigo: {
      leer: (codigo: string) => callObtenePalePorCodigoDeBarras(codigo, conExistencias, conPedido, false),
      validando: 'production.palletMaking.code.validation.preloader.title',
      sinExistencias: 'production.palletMaking.code.validation.alert.notFound.text',
      fallo: 'production.palletMaking.code.validation.alert.error.text',
    },
    ns: {
      leer: (codigo: string) => callObtenePalePorNumeroDeSerie(codigo, conExistencias, conPedido),
      validando: 'codeScanner.info.validatingSerialNumber',
      sinExistencias: 'production.palletMaking.serialNumber.validation.alert.notFound.text',
      fallo: 'production.palletMaking.serialNumber.validation.alert.error.text',
    },
  }

  // With `soloLaUltima` the searches share the key 'pale' whatever their mode; without it they
  // have no key in common.
  async function buscarPale(modo: ModoLectura, codigo: string, soloLaUltima = false) {
    const { leer, validando, sinExistencias, fallo } = BUSQUEDAS[modo]
    const tellFailure = () => alertar(t(fallo))
    const pale = await readAction(() => leer(codigo), {
      preloader: t(validando),
      tellFailure,
      latest: soloLaUltima ? 'pale' : undefined,
    })
    // No answer to judge, so it ends here without a further alert.
    if (pale === undefined) return
    // A null reply, or one without a list of stock, is told as a failure. An empty list means that
    // the pallet was found but holds nothing, which has its own text.
    if (!Array.isArray(pale?.Existencias)) return tellFailure()
    if (!pale.Existencias.length) return alertar(t(sinExistencias, { serialNumber: pale.NumeroSerie }))
    return pale
  }

  return { buscarPale }
}
