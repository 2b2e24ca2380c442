import { sameRecord } from '@tillora/common/entidad'
import type { NuevoArticuloUtilizado, PartidaEntrada } from '@tillora/common/production/materiaPrima'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { computed, shallowReactive, shallowRef, watch } from 'vue'
import { newEntry, type ErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { useNewDay } from '@/composables/useNewDay'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { callCreateNewProductionLineArticleUsed } from '@/js/services/production/rawMaterial'
import { formatDate, isSameDay } from '@/js/utils/date'
import { joinNames } from '@/js/utils/joinNames'
import { describeRecord, minuteOf, recordSubject } from './kiloRecords'
import { savingOptions } from './kiloSavingOptions'

interface Options {
  erp: ErpCall
  linea: () => LineaProduccion | null
  /** The day of the list, if it is narrowed to one. */
  listDay: () => Date | null
  /** `startNow` and `clearEnd` work the pickers, which report back into the form. */
  startNow: () => void
  clearEnd: () => void
  reload: () => void
}

/**
 * A batch brings its article and its kilos, and the start is now; emptying either field empties the other. What the user
 * has typed or chosen stays.
 */
export function useNewKiloRecord({ erp, linea, listDay, startNow, clearEnd, reload }: Options) {
  const form = shallowReactive({
    entrada: null as PartidaEntrada | null,
    articulo: null as Articulo | null,
    kilos: 0 as number | null,
    dateStart: null as string | null,
    timeStart: formatDate(new Date(), 'HH:mm') as string | null,
    dateEnd: null as string | null,
    timeEnd: null as string | null,
  })
  const errors = useFieldErrors({
    kilos: () => form.kilos === null && t('production.kilos.needsKilos'),
    end: () => !form.dateEnd !== !form.timeEnd && t('production.kilos.needsEnd'),
  })

  let entry = newEntry()
  let proposedKilos = 0
  const proposedStart = shallowRef(new Date())
  watch(linea, () => (entry = newEntry()))

  function proposeKilos(kilos: number) {
    if (!form.kilos || form.kilos === proposedKilos) form.kilos = kilos
    proposedKilos = kilos
  }

  function clearKilos() {
    form.kilos = proposedKilos = 0
    clearEnd()
    leaveYesterday()
  }

  function clear() {
    form.entrada = form.articulo = null
    proposeKilos(0)
  }

  /** A start chosen by hand is its record's: once that is saved, only more of the same goods keeps it. */
  let saved: NuevoArticuloUtilizado | undefined
  function keepsStart(ofSameGoods: boolean) {
    const start = minuteOf(`${form.dateStart} ${form.timeStart}`)
    if (start === minuteOf(proposedStart.value)) return false
    return ofSameGoods || !saved || start !== minuteOf(saved.FechaInicioProduccion)
  }

  function proposeStart() {
    proposedStart.value = new Date()
    startNow()
  }

  /** The start stays for the next record of the same day. That of a record half entered is that record's. */
  function leaveYesterday() {
    if (!form.kilos && !isSameDay(proposedStart.value, new Date())) proposeStart()
  }
  useNewDay(leaveYesterday, { startHour: 0 })

  function chooseArticulo(articulo: Articulo | null) {
    if (!articulo) return clear()
    entry = newEntry()
    form.articulo = articulo
    if (!keepsStart(sameRecord(articulo, saved?.Articulo))) proposeStart()
  }

  function chooseEntrada(entrada: PartidaEntrada | null) {
    if (!entrada) return clear()
    entry = newEntry()
    Object.assign(form, { entrada, articulo: entrada.Partida.Articulo ?? null })
    proposeKilos(entrada.Cantidad)
    if (!keepsStart(sameRecord(entrada.Partida, saved?.Partida))) proposeStart()
  }

  /** Batch, article and start stay for the next record. Whatever was entered since is not touched. */
  function startNext(sent: { entry: string; record: NuevoArticuloUtilizado }) {
    reload()
    saved = sent.record
    if (sent.entry !== entry) return
    entry = newEntry()
    if (sent.record.Cantidad !== form.kilos) return
    clearKilos()
    shieldUntilSeen() // One more tap would record 0 kg.
  }

  async function createRecord() {
    const LineaProduccion = linea()
    if (!LineaProduccion) return BkNotification.Failure(t('common.needToSelectAProductionLine'), 6000)
    if (!form.articulo) return BkNotification.Failure(t('common.needToSelectAnArticle'), 6000)
    if (!errors.check()) return
    const record: NuevoArticuloUtilizado = {
      LineaProduccion,
      Partida: form.entrada?.Partida ?? null,
      Articulo: form.articulo,
      Cantidad: Number(form.kilos),
      FechaInicioProduccion: `${form.dateStart} ${form.timeStart}`,
      FechaFinProduccion: form.dateEnd && form.timeEnd && `${form.dateEnd} ${form.timeEnd}`,
    }
    const sent = { entry, record }
    const listedOn = listDay()
    const done = await erp.write(
      ({ record }: typeof sent) => callCreateNewProductionLineArticleUsed([record]),
      {
        ...savingOptions(),
        subject: recordSubject(LineaProduccion),
        counts: { as: 'kilos', what: describeRecord(record), sent, entries: [entry], onDone: startNext },
      },
    )
    if (!done) return
    const day = record.FechaInicioProduccion
    const isListed = !listedOn || isSameDay(listedOn, day)
    BkNotification.Toast(joinNames(t('production.kilos.created'), !isListed && formatDate(day, 'DD/MM/YYYY')))
  }

  const validNewElement = computed(() => !!(form.articulo && form.dateStart && form.timeStart))
  return { form, errors, proposedStart, validNewElement, chooseEntrada, chooseArticulo, createRecord }
}
