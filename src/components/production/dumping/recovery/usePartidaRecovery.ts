/*
 * Loads the recoverable dump of one batch at the current point and books all or part of it back.
 * Loading fills elemento, from which the subjects of the ERP calls, the containers left and the
 * recovery take their figures. A recovery sends the request, uses another load to find out whether
 * an unanswered one went through, prints the label if wanted and then calls the host back. Other
 * views hear of it through the event bus.
 */
import { findRecord, type ConId } from '@tillora/common/entidad'
import type { ElementoRecuperable } from '@tillora/common/traceability/volcado'
import { useParamRef } from '@tillora/params'
import { ref, shallowRef, watch } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import {
  alertNotLoaded,
  alertRefusal,
  newEntry,
  reasonOf,
  useErpCall,
  type ErpCall,
  type Subject,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import {
  callImprimirRecuperacionVolcadoUL,
  callObtenerElementosRecuperablesDeUnaPartida,
  callRecuperarMercanciaVolcada,
} from '@/js/services/traceability/volcado/recuperacion'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { joinNames } from '@/js/utils/joinNames'
import { announceMovimiento, announcingEnd } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'
import { envasesText, numberOf } from '../dumpTexts'
import { hasGone } from '../partOutcome'

/** The dump that was tapped. For a recovery it is the pallet's only one; for a batch that was read, any will do. */
function chooseElemento(elementos: ElementoRecuperable[], volcado: ConId | null, unidad: ConId | null) {
  // With no dump tapped the first element will do, and an empty list gives null.
  if (!volcado) return elementos[0] ?? null
  const ofUnidad = elementos.filter(({ IdUnidadLogistica }) => unidad && IdUnidadLogistica === unidad.Id)
  // The tapped dump itself comes first. Failing that, its pallet decides, but only with exactly
  // one element: with two it would be a guess which one is meant, so the result is null.
  return findRecord(elementos, volcado) ?? (ofUnidad.length === 1 ? ofUnidad[0]! : null)
}

/**
 * useUnidadRecovery listens for the second event and reloads the pallet's list on it.
 */
function announceRecovery() {
  announceMovimiento()
  eventBus.emit('frmRecuperarMercanciaVolcadaVistaPartida_movimientoRealizado')
}

export function usePartidaRecovery(idPartida: number, onRecovered: () => void) {
  const { punto, requireIds } = takeDumpPlace()
  // Destructuring reads the store once, so later changes of its selection do not alter which dump
  // this view looks for.
  const { unidadLogisticaSeleccionada: unidad, volcadoSeleccionado: volcado } = useTraceabilityStore()

  // An empty serial number becomes undefined, so that the batch is asked for without one. The
  // discards page gets the same object and can ask the same question.
  const listedFor = { idPartida, numeroSerie: unidad?.NumeroSerie || undefined }

  /** Undefined until it is loaded. */
  const elemento = shallowRef<ElementoRecuperable | null>()
  const hasFailed = ref(false)
  /** Once a dump has been shown, no other one takes its place under the same buttons. */
  let shown: ConId | undefined

  const printsByDefault = useParamRef('ImprimirEtiquetaRecuperadoVolcado')
  const printsLabel = ref(false)
  // The label choice starts from the parameter and is overwritten whenever that changes. In
  // between, the user's own choice holds.
  watch(printsByDefault, prints => (printsLabel.value = !!prints), { immediate: true })

  // A function, because the element is not known at setup and may change with a load. If the dump
  // lies on a pallet, both are named.
  function subjects(): Subject[] {
    const { Id, IdUnidadLogistica } = elemento.value ?? {}
    return IdUnidadLogistica ? [`volcado:${Id}`, `pale:${IdUnidadLogistica}`] : [`volcado:${Id}`]
  }
  const erp: ErpCall = useErpCall({ subject: subjects, reload: load })

  const left = () => elemento.value?.CantidadEnvases ?? 0

  /** Gives whether it shows what the ERP has now. */
  async function load(tellFailure = alertNotLoaded) {
    if (!idPartida || !punto) return false
    const elementos = await erp.readAction(
      () => callObtenerElementosRecuperablesDeUnaPartida(punto.Id, idPartida, listedFor.numeroSerie),
      {
        preloader: t('production.dump.retrieve.view.batch.get.preloaderText'),
        latest: 'elementos',
        // Not for each undefined: a newer load may be under way, or have ended well.
        onRefused(refusal) {
          // Set even when the caller passes a silent tellFailure, so the view can still show that
          // its figures are not current.
          hasFailed.value = true
          alertRefusal(refusal)
        },
        // The call inside reaches the parameter of load, not this method, as a method's name is no
        // variable in its own body.
        tellFailure(error) {
          hasFailed.value = true
          tellFailure(error)
        },
      },
    )
    // Undefined covers failure, refusal and a load overtaken by a newer one. The element shown
    // stays as it was. An empty answer is different: it goes on and clears the element.
    if (elementos === undefined) return false
    hasFailed.value = false
    elemento.value = shown ? findRecord(elementos, shown) : chooseElemento(elementos ?? [], volcado, unidad)
    // Assigned once, by the first load that finds an element. From then on the line above looks
    // for that Id alone, and if it is gone nothing is left to recover.
    shown ??= elemento.value ?? undefined
    return true
  }

  function ImprimirEtiquetaRecuperado(idUnidad: number, serialNumber: string, idPunto: number) {
    const what = joinNames(t('production.dump.retrieve.view.batch.info.printLabel'), serialNumber)
    return erp.print(() => callImprimirRecuperacionVolcadoUL(idUnidad, idPunto), {
      what,
      onRefused: refusal => BkNotification.Alert(reasonOf(refusal), what),
    })
  }

  /** A part, or all that is there by then: an earlier recovery in doubt may have taken some. */
  async function recover(part?: { envases: number; kilos: number }) {
    const ids = requireIds()
    if (!ids || !elemento.value) return
    // Taken before the operation, since the loads within it replace elemento.value. Request, label
    // and messages thus keep to the dump that was on screen.
    const { Id, Partida, NumeroSerie, IdUnidadLogistica } = elemento.value
    const partida = Partida && numberOf(Partida)
    // Taking exactly what is left is allowed: of 5 containers 5 pass, 6 are refused before any
    // request.
    if (part && part.envases > left())
      return BkNotification.Failure(
        t('production.dump.retrieve.view.batch.retrieveDump.maxPackagesToastText'),
      )

    // Fixed at the press, so that changing the choice while the request runs does not affect this
    // recovery.
    const prints = printsLabel.value
    async function print() {
      if (!prints || !IdUnidadLogistica) return
      if (await ImprimirEtiquetaRecuperado(IdUnidadLogistica, NumeroSerie ?? '', ids!.idPunto))
        BkNotification.Toast(t('production.dump.retrieve.view.batch.print.successToastText'))
    }

    const recovered = await erp.operation(
      async steps => {
        if (!part) await load(() => {})
        // Read after the load above and kept as a constant, because the look below loads again and
        // changes what left() gives. With 10 before and 4 taken, 6 afterwards means done, 10 means
        // not done, and 7 leaves it undecided.
        const before = left()
        if (!part && !before)
          return void BkNotification.Failure(t('production.dump.retrieve.view.batch.noStock'))
        const { envases, kilos } = part ?? { envases: before, kilos: elemento.value?.Cantidad ?? 0 }
        const reply = await steps.writeAction(
          () =>
            announcingEnd(
              callRecuperarMercanciaVolcada(
                ids.idLinea,
                ids.idPunto,
                Partida?.Id ?? idPartida,
                NumeroSerie,
                Id,
                envases,
                kilos,
              ),
              announceRecovery,
            ),
          {
            preloader: t('production.dump.retrieve.view.batch.retrieveDump.preloaderText'),
            // A failure here would read as if the recovery were done.
            look: async () => ((await load(() => {})) ? hasGone(envases, before, left()) : undefined),
          },
        )
        // Hands the count out, as for a full recovery it is settled only in here. Without a reply
        // the result is falsy, and neither toast nor onRecovered follows.
        return reply && { envases }
      },
      {
        counts: {
          as: 'recuperacion',
          what: t('production.dump.retrieve.view.batch.retrieveDump.unconfirmed', {
            envases: part?.envases ?? left(),
            goods: joinNames(partida, NumeroSerie),
          }),
          sent: null,
          entries: [newEntry()],
          // The label is due with or without an answer. Only without one are the figures loaded
          // again here.
          onDone(_, isAnswered) {
            void print()
            if (!isAnswered) void load()
          },
        },
      },
    )
    if (!recovered) return
    BkNotification.Toast(
      joinNames(
        t('production.dump.retrieve.view.batch.retrieveDump.successToastText'),
        NumeroSerie || partida,
        envasesText(recovered.envases),
      ),
    )
    onRecovered()
  }

  // Wrapped, so that whatever the event carries is not taken for the tellFailure parameter.
  useBusEvent('destrioModificado', () => load())
  void load()

  return { volcado, listedFor, elemento, hasFailed, printsLabel, load, recover }
}
