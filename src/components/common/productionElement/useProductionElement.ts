/*
 * Resolves a code to a pallet (`uc`) or a batch (`p`) and emits it as
 * `elementoDeProduccionEstablecido`. Each returned method joins a service call with a way to open
 * its reply and with its texts, and `resolve` runs them all alike. If the read gives nothing, it
 * stops there; else the element is emitted or the refusal told, and `restablecerControl` runs
 * after either.
 */
import { cargaDe, hasCodigo } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import type { RespuestaElementoProduccion } from '@tillora/common/traceability/volcado'
import { isUnitLabel } from '@/components/common/palletFinder/usePaleSearch'
import { alertRefusedKind } from '@/components/common/reading/refuseReading'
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

type EmptyPartida = Pick<Partida, 'Id' | 'IdentificadorUnicoCodigoDeBarras'>

/** `Existencias` false: it exists, but holds no stock. */
export type FoundElement = {
  /** The user cancelled the reading before its reply came: nothing may be booked on it unasked. */
  isCancelled?: boolean
} & (
  | { Tipo: 'uc'; ElementoProduccion: UnidadContenedora; Existencias: boolean }
  | { Tipo: 'p'; ElementoProduccion: Partida; Existencias: true }
  | { Tipo: 'p'; ElementoProduccion: EmptyPartida; Existencias: false }
)

declare module '@/js/event-bus' {
  interface EventBusEvents {
    lecturaDeCodigoTag: number | string
    elementoDeProduccionEstablecido: FoundElement
  }
}

/**
 * The code in a reply with which `validarPartida` still accepts a batch, as one that holds no
 * stock.
 */
const PARTIDA_WITHOUT_STOCK = 600

/** An unknown code may be answered with an empty record. */
function elementOf(reply: RespuestaElementoProduccion, tipo = reply.TipoBusquedaEntidad) {
  const { Valor, UnidadContenedora, Partida } = reply
  // Compared strictly, so a missing or null flag counts as no stock.
  const Existencias = reply.EstaEnExistencias === true
  // Type 0 is a pallet and type 1 a batch. Any other type, or a record without an `Id`, gives
  // undefined, which `resolve` treats as a refusal.
  if (Valor && tipo === 0 && UnidadContenedora?.Id)
    return { Tipo: 'uc', ElementoProduccion: UnidadContenedora, Existencias } as const
  if (Valor && tipo === 1 && Partida?.Id)
    return { Tipo: 'p', ElementoProduccion: Partida, Existencias } as const
}

/** The ways from a code to a pallet or batch, which is announced on the bus. `unidad` is what the screen calls a pallet. */
export function useProductionElement(restablecerControl: () => void, unidad: () => string) {
  const erp = useErpCall()

  // `texts` may replace `backText`, which stands before it, but not the options that follow it:
  // every read here can be cancelled and tells a failure in the same way.
  async function resolve<Reply extends { Mensaje: string | null }>(
    call: () => Promise<Reply>,
    open: (reply: Reply) => FoundElement | undefined,
    { onRefused = alertRefusal, ...texts }: ReadOptions & { onRefused?: typeof alertRefusal } = {},
  ) {
    EliminarFocoElementoActivo()
    let isCancelled = false
    // `open` runs within the read, so an error that it throws rejects the same promise as a failed
    // call. The reply is kept beside the element because a refusal is told from it.
    const found = await erp.read(() => call().then(reply => ({ reply, element: open(reply) })), {
      backText: t('codeScanner.info.validationCanceled'),
      ...texts,
      cancellable: true,
      // Only notes the cancelling. An element that the read still gives is emitted all the same,
      // so listeners have to look at `isCancelled`.
      onCancelled: () => (isCancelled = true),
      tellFailure: toastConnectionFailed,
    })
    if (!found) return // The code stays in the field, for another try.
    if (found.element) eventBus.emit('elementoDeProduccionEstablecido', { ...found.element, isCancelled })
    else onRefused(found.reply)
    restablecerControl()
  }

  // A function, so that the text is looked up at each reading.
  const codeTexts = () => ({ preloader: t('codeScanner.info.validatingBarcode') })

  return {
    // For a unit label, 00 and 18 more digits, `onRefused` is undefined and `resolve` falls back
    // on `alertRefusal`: such a code is not taken for another kind.
    validarCodigo: (codigo: string) =>
      resolve(() => callObteneElementoDeProduccionPorCodigoDeBarras(codigo), elementOf, {
        ...codeTexts(),
        onRefused: isUnitLabel(codigo) ? undefined : alertRefusedKind(unidad(), t('common.batch')),
      }),

    // A refused tag gets the plain `alertRefusal`, as no other kind of code is suggested for it.
    validarCodigoTag: (tag: number | string) =>
      resolve(() => callObteneElementoDeProduccionPorCodigoTag(tag), elementOf, codeTexts()),

    // Type 0 is imposed whatever the reply says, so only a pallet can be found: a reply that holds
    // just a batch is refused.
    validarUnidadLogistica: (numeroSerie: string) =>
      resolve(
        () => callObteneElementoDeProduccionPorIdentificadorNumeroSerie(numeroSerie),
        reply => elementOf(reply, 0),
        {
          onRefused: alertRefusedKind(t('common.barcode'), t('common.batch')),
          preloader: t('codeScanner.info.validatingSerialNumber'),
          backText: t('production.productionElement.validation.code.serialNumber.cancellationText'),
        },
      ),

    // This reply is shaped differently, with the batch as its payload, so it is opened here and
    // not by `elementOf`.
    validarPartida: (codigo: string) =>
      resolve(
        () => callObteneElementoDeProduccionPorCodigoPartida(codigo),
        reply => {
          const { Valor, TipoEntidad, IdEntidadCreada: Id } = reply
          const partida = Valor && cargaDe(reply)
          if (partida && partida.Id) return { Tipo: 'p', ElementoProduccion: partida, Existencias: true }
          // A batch without stock is accepted only if the code, the entity type and the id all
          // agree; anything else is a refusal.
          if (!hasCodigo(reply, PARTIDA_WITHOUT_STOCK) || TipoEntidad !== 'Partida' || !Id) return
          // The reply gives no more than the id, so the entered code serves as the batch's
          // barcode.
          const ElementoProduccion = { Id, IdentificadorUnicoCodigoDeBarras: codigo }
          return { Tipo: 'p', ElementoProduccion, Existencias: false }
        },
        { onRefused: alertRefusedKind(t('common.barcode'), unidad()) },
      ),
  }
}
