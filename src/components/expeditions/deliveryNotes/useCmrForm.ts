/*
 * Holds the form for a delivery note's consignment document, from loading to printing. Loading
 * fills the form and keeps two snapshots: one as the ERP sent it and one as the form would send it
 * untouched. Comparing with the second tells what the user changed; comparing a fresh read with
 * the first tells what changed elsewhere. Printing needs both, so it can run only after a load has
 * succeeded.
 */
import { objectEntries } from '@tillora/common/objects'
import type { AlbaranVenta, DocumentoCMR } from '@tillora/common/sales/expedicion'
import type { Direccion, Pais } from '@tillora/common/sujetos'
import dayjs from 'dayjs'
import { onMounted, ref, shallowRef } from 'vue'
import { byAlert, useErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { isUnanswered } from '@/js/common/erp/taps'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callPrintDocumentExpeditionCMR } from '@/js/services/expeditions/documents'
import {
  callDireccionesParaCMR,
  callDocumentoExpedicionCMRXAlbaran,
} from '@/js/services/expeditions/procedures'
import { callFetchCountries } from '@/js/services/masterData/lookups'
import { isDateNull } from '@/js/utils/date'
import { numberOf } from '../ordenCarga'

interface Form {
  cmr: DocumentoCMR
  remitente: Direccion | null
  entrega: Direccion | null
  observacionesAdicionales: string
  fechaCarga: Date
}

/** Asked without an id, the ERP lists every address. */
const fetchDireccion = async (id: number | null) =>
  id ? ((await callDireccionesParaCMR(id)).find(({ Id }) => Id === id) ?? null) : null

/** The consignment note of a delivery note. */
export function useCmrForm(albaran: AlbaranVenta) {
  // Names the print operation and is also the key that isSent asks about, so both must use this
  // same text.
  const what = `${t('commercialization.cmr.title')} ${numberOf(albaran)}`
  const { leave } = usePage()
  const erp = useErpCall({ subject: `albaranVenta:${albaran.Id}` })
  const form = ref<Form>()
  const paises = shallowRef<Pais[]>([])
  const isLoading = ref(true)
  const isMissing = ref(false)
  let opened: DocumentoCMR | undefined
  /** As first loaded: what differs from it now was changed elsewhere. */
  let original: DocumentoCMR

  const errors = useFieldErrors({
    remitente: () => !form.value?.remitente && t('commercialization.info.addressIsMissing'),
    entrega: () => !form.value?.entrega && t('commercialization.info.addressIsMissing'),
  })

  async function fetchDocumento() {
    const [row] = await callDocumentoExpedicionCMRXAlbaran(albaran.Id)
    return row?.DocumentacionExpedicionCMR ? row : null
  }

  // Null means that there is no document. The addresses can be fetched only after the row, since
  // their ids come from it.
  async function fetchAll() {
    const row = await fetchDocumento()
    if (!row) return null
    const { Id_DireccionRemitente, Id_DireccionLugarEntrega } = row.DocumentacionExpedicionCMR
    return Promise.all([
      row,
      callFetchCountries(),
      fetchDireccion(Id_DireccionRemitente),
      fetchDireccion(Id_DireccionLugarEntrega),
    ])
  }

  async function load() {
    isLoading.value = true
    const loaded = await erp.read(fetchAll, { preloader: t('commercialization.info.loadingCmrData') })
    isLoading.value = false
    // Only null counts as missing. An undefined result also ends the load, but leaves isMissing
    // false and the form as it was.
    isMissing.value = loaded === null
    if (!loaded) return

    const [row, countries, remitente, entrega] = loaded
    // A copy, so that editing a field of the form leaves the original untouched for the comparison
    // in print.
    const cmr = { ...row.DocumentacionExpedicionCMR }
    // With a null date dayjs gets undefined, which gives the current moment.
    const fechaCarga = dayjs(isDateNull(cmr.FechaCarga) ? undefined : cmr.FechaCarga).toDate()
    original = row.DocumentacionExpedicionCMR
    paises.value = countries
    form.value = {
      cmr,
      remitente,
      entrega,
      fechaCarga,
      observacionesAdicionales: cmr.ObservacionesAdicionales?.Texto ?? '',
    }
    // Passed through entered so that its defaults don't count as changes. A TotalPalets of null
    // becomes 0 here and again in hasChanges, so the two match.
    opened = entered(form.value)
  }

  // Turns the form back into a document. The fields edited outside cmr overwrite their
  // counterparts in it, and a note that doesn't exist yet gets the Id 0.
  const entered = ({
    cmr,
    remitente,
    entrega,
    observacionesAdicionales,
    fechaCarga,
  }: Form): DocumentoCMR => ({
    ...cmr,
    TotalPalets: cmr.TotalPalets ?? 0,
    TotalPaletsDevueltos: cmr.TotalPaletsDevueltos ?? 0,
    Id_DireccionRemitente: remitente?.Id ?? null,
    Id_DireccionLugarEntrega: entrega?.Id ?? null,
    ObservacionesAdicionales: { Id: 0, ...cmr.ObservacionesAdicionales, Texto: observacionesAdicionales },
    FechaCarga: dayjs(fechaCarga).format('YYYY-MM-DD HH:mm:ss'),
  })

  // Compares by content, as nested objects such as the notes are built anew on each call of
  // entered.
  const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)
  const changedFields = (data: DocumentoCMR) =>
    objectEntries(data).flatMap(([field, value]) => (isSame(value, opened?.[field]) ? [] : field))
  const hasChanges = () => !!form.value && changedFields(entered(form.value)).length > 0

  function setDay(day: Date | null) {
    if (!form.value || !day) return
    const fechaCarga = new Date(form.value.fechaCarga)
    // Year, month and day go in together. Setting the month alone on 31 January would turn
    // February into March, as the day overflows.
    fechaCarga.setFullYear(day.getFullYear(), day.getMonth(), day.getDate())
    form.value.fechaCarga = fechaCarga
  }

  function setTime(time: string | null) {
    if (!form.value || !time) return
    // '08:30' gives 8 and 30, and '8' gives 8 and 0. The day and the seconds stay.
    const [hour = 0, minute = 0] = time.split(':').map(Number)
    form.value.fechaCarga = dayjs(form.value.fechaCarga).hour(hour).minute(minute).toDate()
  }

  async function print() {
    if (!form.value) return
    const tellMissing = () =>
      BkNotification.Alert(t('commercialization.info.addressesAreRequired'), t('common.warning'))
    if (!errors.check({ tellMissing })) return

    // Taken before the first wait, so what is typed during the operation is neither compared nor
    // sent.
    const data = entered(form.value)
    const changed = changedFields(data)
    const done = await erp.operation(
      async steps => {
        const now = await steps.onNow({ read: () => steps.read(fetchDocumento) })
        if (!now) return
        // What has been changed elsewhere stays.
        const others = objectEntries(now.DocumentacionExpedicionCMR).filter(
          ([field, value]) => !changed.includes(field) && !isSame(value, original[field]),
        )
        // If the user changed TotalPalets from 10 to 12 and the loading date was changed
        // elsewhere, 12 goes out with the other date. For a field changed on both sides, the value
        // entered here wins.
        const DocumentacionExpedicionCMR = { ...data, ...Object.fromEntries(others) }
        return steps.write(
          () => callPrintDocumentExpeditionCMR({ ...now, DocumentacionExpedicionCMR }, albaran.Id),
          {
            ...byAlert(t('commercialization.common.anErrorHasOccurred')),
            preloader: t('commercialization.common.savingEllipsis'),
          },
        )
      },
      { what },
    )
    if (!done) return
    BkNotification.Toast(t('common.successfulPrinting'))
    await leave()
  }

  onMounted(load)

  return {
    form,
    paises,
    isLoading,
    isMissing,
    errors,
    load,
    setDay,
    setTime,
    hasChanges,
    isSent: () => isUnanswered(what),
    print,
  }
}
