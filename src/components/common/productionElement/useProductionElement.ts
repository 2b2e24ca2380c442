import { cargaDe } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import type { RespuestaElementoProduccion } from '@tillora/common/traceability/volcado'
import { alertRefusal, toastConnectionFailed, useErpCall, type ReadOptions } from '@/composables/useErpCall'
import { EliminarFocoElementoActivo } from '@/js/common/BKCommonSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import {
  callObteneElementoDeProduccionPorCodigoDeBarras,
  callObteneElementoDeProduccionPorCodigoPartida,
  callObteneElementoDeProduccionPorCodigoTag,
  callObteneElementoDeProduccionPorIdentificadorNumeroSerie,
} from '@/js/services/traceability/volcado/lectura'

type PartidaSinExistencias = Pick<Partida, 'Id' | 'IdentificadorUnicoCodigoDeBarras'>

/** `Existencias` false: it exists, but holds no stock. */
export type ElementoEstablecido =
  | { Tipo: 'uc'; ElementoProduccion: UnidadContenedora; Existencias: boolean }
  | { Tipo: 'p'; ElementoProduccion: Partida; Existencias: true }
  | { Tipo: 'p'; ElementoProduccion: PartidaSinExistencias; Existencias: false }

declare module '@/js/event-bus' {
  interface EventBusEvents {
    lecturaDeCodigoTag: number | string
    elementoDeProduccionEstablecido: ElementoEstablecido
  }
}

const PARTIDA_SIN_EXISTENCIAS = 600

function elementoDe(respuesta: RespuestaElementoProduccion, tipo = respuesta.TipoBusquedaEntidad) {
  const { Valor, UnidadContenedora, Partida } = respuesta
  const Existencias = respuesta.EstaEnExistencias === true
  if (Valor && tipo === 0 && UnidadContenedora)
    return { Tipo: 'uc', ElementoProduccion: UnidadContenedora, Existencias } as const
  if (Valor && tipo === 1 && Partida) return { Tipo: 'p', ElementoProduccion: Partida, Existencias } as const
}

/** The ways from a code to a pallet or batch, which is announced on the bus. */
export function useProductionElement(restablecerControl: () => void) {
  const erp = useErpCall()

  async function resolver<Reply extends { Mensaje: string | null }>(
    call: () => Promise<Reply>,
    abrir: (respuesta: Reply) => ElementoEstablecido | undefined,
    textos?: ReadOptions,
  ) {
    EliminarFocoElementoActivo()
    const leido = await erp.read(
      () => call().then(respuesta => ({ respuesta, elemento: abrir(respuesta) })),
      {
        ...textos,
        cancellable: true,
        tellFailure: toastConnectionFailed,
      },
    )
    if (!leido) return // The code stays in the field, for another try.
    if (leido.elemento) eventBus.emit('elementoDeProduccionEstablecido', leido.elemento)
    else alertRefusal(leido.respuesta)
    restablecerControl()
  }

  const textosCodigo = () => ({
    preloader: t('codeScanner.info.validatingBarcode'),
    backText: t('codeScanner.info.validationCanceled'),
  })

  return {
    validarCodigo: (codigo: string) =>
      resolver(() => callObteneElementoDeProduccionPorCodigoDeBarras(codigo), elementoDe, textosCodigo()),

    validarCodigoTag: (tag: number | string) =>
      resolver(() => callObteneElementoDeProduccionPorCodigoTag(tag), elementoDe, textosCodigo()),

    validarUnidadLogistica: (numeroSerie: string) =>
      resolver(
        () => callObteneElementoDeProduccionPorIdentificadorNumeroSerie(numeroSerie),
        respuesta => elementoDe(respuesta, 0),
        {
          preloader: t('codeScanner.info.validatingSerialNumber'),
          backText: t('production.productionElement.validation.code.serialNumber.cancellationText'),
        },
      ),

    validarPartida: (codigo: string) =>
      resolver(
        () => callObteneElementoDeProduccionPorCodigoPartida(codigo),
        respuesta => {
          const { Valor, Codigo, TipoEntidad, IdEntidadCreada: Id } = respuesta
          const partida = Valor && cargaDe(respuesta)
          if (partida) return { Tipo: 'p', ElementoProduccion: partida, Existencias: true }
          if (Codigo !== PARTIDA_SIN_EXISTENCIAS || TipoEntidad !== 'Partida' || !Id) return
          const ElementoProduccion = { Id, IdentificadorUnicoCodigoDeBarras: codigo }
          return { Tipo: 'p', ElementoProduccion, Existencias: false }
        },
      ),
  }
}
