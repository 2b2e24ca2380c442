/*
 * Backs the form that sets a user's default line and point for dumping, with two options. The form
 * is a draft, filled from the default row in the store. Saving sends the changed rows to the ERP;
 * once they are accepted, the store's rows, the settings and a bus event follow, in that order. A
 * refused or failed save leaves store and settings as they were.
 */
import { findRecord, sameContent, sameRecord } from '@tillora/common/entidad'
import type {
  LineaProduccion,
  PuntoVolcado,
  UsuarioLineaProduccion,
} from '@tillora/common/traceability/linea'
import { useSettingRef } from '@tillora/settings'
import { computed, shallowReactive, watch } from 'vue'
import { reasonOf, toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { callProductionLineUser } from '@/js/services/traceability/lineas'
import { masterList } from '@/js/stores/masterLists'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { puntoAfterChoosing } from './puntoChoice'

export function useDumpConfiguration() {
  const store = useTraceabilityStore()
  const erp = useErpCall({ subject: 'usuario:lineas' })
  const confirmAntesVolcar = useSettingRef('Volcado.ConfirmacionAntesDeVolcar')
  const lecturaCodigoBarras = useSettingRef('Volcado.LecturaCodigoBarrasPorDefecto')
  const lineaPorDefecto = useSettingRef('Volcado.LineaProduccionEstablecidaPorDefecto')
  const puntoPorDefecto = useSettingRef('Volcado.PuntoVolcadoEstablecidoPorDefecto')

  // Shallow: the fields are tracked, but the records in them are held as they are, so replace a
  // record rather than change it. `start` does not fill `lecturaCodigoBarras`, which comes from
  // its setting.
  const form = shallowReactive({
    linea: null as LineaProduccion | null,
    punto: null as PuntoVolcado | null,
    confirmAntesVolcar: true,
    lecturaCodigoBarras: lecturaCodigoBarras.value,
  })

  /** From the ERP's row: another tablet may have saved it since this one did. */
  function start() {
    const row = store.getUsuarioLineaProduccionDefecto
    // Without a default row the form keeps what it holds, at first no line, no point and the
    // confirmation on.
    if (!row) return
    form.linea = row.LineaProduccion
    form.punto = row.PuntoVolcadoDefecto
    form.confirmAntesVolcar = row.ConfirmacionPreviaVolcado
  }
  // Watches only whether the rows are missing. The form is filled when they arrive, but rows
  // replaced by others, as after a save, do not overwrite what the user has entered.
  watch(() => !store.usuarioLineasProduccion, start, { immediate: true })

  function chooseLinea(linea: LineaProduccion | null) {
    form.linea = linea
    form.punto = puntoAfterChoosing(linea, form.punto)
  }

  /** Copies, the new default first: the store's rows change only once the ERP has accepted them. */
  function changedRows(): UsuarioLineaProduccion[] {
    const chosen = store.usuarioLineasProduccion?.find(row => sameRecord(row.LineaProduccion, form.linea))
    // An empty list makes `guardarConfiguracion` stop without a request.
    if (!chosen) return []
    const previous = store.getUsuarioLineaProduccionDefecto
    const next = {
      ...chosen,
      LineaPorDefecto: true,
      PuntoVolcadoDefecto: form.punto,
      ConfirmacionPreviaVolcado: form.confirmAntesVolcar,
    }
    if (!previous || sameRecord(previous, chosen)) return [next]
    return [
      next,
      { ...previous, LineaPorDefecto: false, PuntoVolcadoDefecto: null, ConfirmacionPreviaVolcado: false },
    ]
  }

  async function guardarConfiguracion() {
    // Taken before the wait: the form can be edited while the ERP answers, and the settings must
    // get the values that were sent.
    const saved = { ...form }
    if (saved.punto && !saved.linea)
      return BkNotification.Failure(t('NoEsPosibleEstablecerElPuntoDeVolcado'), 4000)
    const rows = changedRows()
    if (!rows.length) return

    const done = await erp.writeAction(() => callProductionLineUser(rows), {
      what: t('production.dump.configurationPopup.title'),
      preloader: t('production.dump.configurationPopup.saveDefault.preloaderText'),
      onRefused: refusal =>
        BkNotification.Failure(
          `${t('production.dump.configurationPopup.saveDefault.errorToastText')} ${reasonOf(refusal)}`,
        ),
      tellFailure: toastConnectionFailed,
    })
    if (!done) return

    // Rows that were not sent stay as they are, and the order is kept. If the rows have gone from
    // the store meanwhile, nothing is put back.
    store.usuarioLineasProduccion &&= masterList(
      store.usuarioLineasProduccion.map(row => findRecord(rows, row) ?? row),
    )
    BkNotification.Toast(t('LineaPorDefectoVolcadoGuardadoOk'))
    // Read before the settings are assigned below; afterwards the comparison would find no
    // difference.
    const before = [lineaPorDefecto.value, puntoPorDefecto.value]
    const hasNewDefaults = !sameContent(before, [saved.linea, saved.punto])
    lineaPorDefecto.value = saved.linea
    puntoPorDefecto.value = saved.punto
    confirmAntesVolcar.value = saved.confirmAntesVolcar
    lecturaCodigoBarras.value = saved.lecturaCodigoBarras
    // Comes last because `useDumpHome` reads the settings again when it hears of new defaults.
    eventBus.emit('configuracionVolcadoMercanciaActualizada', hasNewDefaults)
  }

  return { lineas: computed(() => store.getLineasProduccion), form, chooseLinea, guardarConfiguracion }
}
