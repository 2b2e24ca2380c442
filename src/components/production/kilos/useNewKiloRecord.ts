import type { NuevoArticuloUtilizado, PartidaEntrada } from '@tillora/common/production/materiaPrima'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { computed, shallowReactive, watch } from 'vue'
import { newEntry, type ErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { callCreateNewProductionLineArticleUsed } from '@/js/services/production/rawMaterial'
import { formatDate } from '@/js/utils/date'
import { describeRecord, recordSubject } from './kiloRecords'
import { savingOptions } from './kiloSavingOptions'

interface Options {
  erp: ErpCall
  linea: () => LineaProduccion | null
  /** These two work the pickers, which report back into the form. */
  startNow: () => void
  clearEnd: () => void
  reload: () => void
}

/** A batch brings its article and its kilos; emptying either field empties the other. */
export function useNewKiloRecord({ erp, linea, startNow, clearEnd, reload }: Options) {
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
  /** The batch of the last record. The field puts it back when the next label is not found: its kilos are recorded. */
  let recorded: PartidaEntrada | null = null
  watch(linea, () => (entry = newEntry()))

  function clearKilos() {
    form.kilos = 0
    clearEnd()
  }

  function clear() {
    form.entrada = form.articulo = null
    clearKilos()
  }

  function chooseArticulo(articulo: Articulo | null) {
    if (!articulo) return clear()
    entry = newEntry()
    form.articulo = articulo
    startNow()
  }

  function chooseEntrada(entrada: PartidaEntrada | null) {
    if (!entrada) return clear()
    entry = newEntry()
    const kilos = entrada === recorded ? 0 : entrada.Cantidad
    Object.assign(form, { entrada, articulo: entrada.Partida.Articulo ?? null, kilos })
    startNow()
  }

  /** Batch, article and start stay for the next record. Whatever was entered since is not touched. */
  function startNext(sent: { entry: string; record: NuevoArticuloUtilizado }) {
    reload()
    if (sent.entry !== entry) return
    entry = newEntry()
    if (sent.record.Cantidad !== form.kilos) return
    recorded = form.entrada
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
    const done = await erp.write(
      ({ record }: typeof sent) => callCreateNewProductionLineArticleUsed([record]),
      {
        ...savingOptions(),
        subject: recordSubject(LineaProduccion),
        counts: { as: 'kilos', what: describeRecord(record), sent, entries: [entry], onDone: startNext },
      },
    )
    if (done) BkNotification.Toast(t('production.kilos.created'))
  }

  const validNewElement = computed(() => !!(form.articulo && form.dateStart && form.timeStart))
  return { form, errors, validNewElement, chooseEntrada, chooseArticulo, createRecord }
}
