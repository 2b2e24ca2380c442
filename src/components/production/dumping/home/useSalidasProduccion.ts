import { sameRecord } from '@tillora/common/entidad'
import type { PuntoVolcadoElementoProduccion } from '@tillora/common/traceability/volcado'
import { computed, onMounted, ref, watch } from 'vue'
import { alertNotLoaded, isLocked, reasonOf, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { connectivity } from '@/js/device/connectivity'
import { t } from '@/js/i18n'
import {
  callGuardarPuntoVolcadoElementoProduccion,
  callSalidaProduccionxLineaProduccionPuntoVolcado,
} from '@/js/services/traceability/lineas'
import { joinNames } from '@/js/utils/joinNames'

export const TipoElemento = { SalidaProduccion: 1, PuntoPaletizado: 3 }

interface Row extends PuntoVolcadoElementoProduccion {
  /** The type of its element: each type numbers on its own. Never sent. */
  listedAs: number
  Seleccionada: boolean
  EstadoInicial: boolean
  Modificado: boolean
}

const asRows = (enlaces: PuntoVolcadoElementoProduccion[], listedAs: number) =>
  enlaces.map((enlace): Row => {
    const isLinked = !!enlace.Id
    return { ...enlace, listedAs, Seleccionada: isLinked, EstadoInicial: isLinked, Modificado: false }
  })

/** A link stands once, whoever makes it and however often it is marked. */
const keyOf = ({ listedAs, ElementoProduccion: { Elemento }, Seleccionada }: Row) =>
  `${listedAs} ${Elemento.Id} ${Seleccionada}`

/** The links to make and to end. */
const changedEnlaces = (rows: Row[], now: string) =>
  rows
    .filter(row => row.Seleccionada !== row.EstadoInicial)
    .map(row => (row.Seleccionada ? { ...row, FechaInicio: now, FechaFin: null } : { ...row, FechaFin: now }))

/** The links of one dump point. `report` gets those that are marked. */
export function useSalidasProduccion(
  idPunto: number,
  report: (enlaces: PuntoVolcadoElementoProduccion[]) => void,
) {
  const erp: ErpCall = useErpCall({ subject: `puntoVolcado:${idPunto}`, reload })
  const tipo = ref(TipoElemento.SalidaProduccion)
  /** By type of element, so that the marks of one outlast a look at the other. Missing while they are not known. */
  const lists = ref(new Map<number, Row[]>())
  const rows = computed(() => lists.value.get(tipo.value))
  const allRows = () => [...lists.value.values()].flat()
  const allSelec = ref(false)
  const openLoads = ref(0)
  const hasFailed = ref(false)
  const isSaving = computed(() => erp.busy.value || isLocked(`puntoVolcado:${idPunto}`))
  const isBusy = computed(() => openLoads.value > 0 || isSaving.value)

  const reportMarked = () => report(allRows().filter(row => row.Seleccionada))

  async function load(loaded = tipo.value) {
    openLoads.value++
    hasFailed.value = false
    const reply = await erp.readReply(
      () => callSalidaProduccionxLineaProduccionPuntoVolcado(idPunto, loaded),
      {
        preloader: false,
        latest: `enlaces ${loaded}`,
        tellFailure(error) {
          hasFailed.value = true
          alertNotLoaded(error)
        },
      },
    )
    openLoads.value--
    if (reply?.Valor) lists.value.set(loaded, asRows(reply.Tag ?? [], loaded))
    else if (reply)
      BkNotification.Failure(reply.Mensaje || t('production.info.couldNotQuerySalesOrderInformation'))
    return !!reply?.Valor
  }

  /** Rows from before a save would make their links a second time, so they go even if this load fails. */
  async function reload() {
    const shown = new Set([...lists.value.keys(), tipo.value])
    lists.value.clear()
    const isLoaded = (await Promise.all([...shown].map(load))).every(Boolean)
    if (isLoaded) reportMarked()
    return isLoaded
  }

  /** The home may have stood open for hours: what another tablet has linked since would be linked twice. */
  function refresh() {
    if (rows.value && !changedEnlaces(allRows(), '').length && !isBusy.value) void reload()
  }

  /** Undefined when no list that is loaded holds the element. */
  function isInForce({ listedAs, ElementoProduccion: { Elemento }, Seleccionada }: Row) {
    const now = lists.value
      .get(listedAs)
      ?.find(({ ElementoProduccion }) => sameRecord(ElementoProduccion.Elemento, Elemento))
    return now && now.EstadoInicial === Seleccionada
  }

  /** What changes nothing leaves nothing in doubt, and is no news. */
  const saveNothing = () =>
    void erp.readReply(() => callGuardarPuntoVolcadoElementoProduccion([]), { background: true })

  async function EventListaSeleccionada() {
    if (isSaving.value || !lists.value.size) return
    const changed = changedEnlaces(allRows(), new Date().toISOString())
    // What is not sent is not linked.
    if (!changed.length || connectivity.isOnline()) reportMarked()
    if (!changed.length) return saveNothing()
    const namesOf = (enlaces: typeof changed) =>
      enlaces.map(({ ElementoProduccion }) => ElementoProduccion.Elemento.Nombre)
    const reply = await erp.writeReply(
      (sent: typeof changed) =>
        callGuardarPuntoVolcadoElementoProduccion(sent.map(({ listedAs, ...enlace }) => enlace)),
      {
        preloader: false,
        counts: {
          as: 'enlaces',
          what: joinNames(t('production.dump.outputSearch.popup.title'), ...namesOf(changed)),
          sent: changed,
          entries: changed.map(keyOf),
          async look(sent) {
            const inForce = (await reload()) ? sent.map(isInForce) : [undefined]
            return inForce.includes(undefined) ? undefined : !inForce.includes(false)
          },
          onDone: () => void reload(),
        },
      },
    )
    if (!reply) return
    if (reply.Valor)
      return BkNotification.Toast(
        joinNames(
          t('production.dump.outputSearch.popup.save.successToastText'),
          ...namesOf(changed.filter(({ Seleccionada }) => Seleccionada)),
        ),
      )
    BkNotification.Failure(
      `${t('production.dump.outputSearch.popup.save.errorToastText')} ${reasonOf(reply)}`,
    )
  }

  function mark(row: Row, Seleccionada: boolean) {
    Object.assign(row, { Seleccionada, Modificado: true })
  }

  function toggle(row: Row) {
    if (row.Seleccionada) allSelec.value = false
    mark(row, !row.Seleccionada)
  }

  function toggleAll() {
    allSelec.value = !allSelec.value
    for (const row of rows.value ?? []) mark(row, allSelec.value)
  }

  watch(tipo, () => {
    allSelec.value = false
    if (!changedEnlaces(rows.value ?? [], '').length) void load()
  })
  onMounted(async () => (await load()) && EventListaSeleccionada())

  return {
    tipo,
    rows,
    allSelec,
    isBusy,
    hasFailed,
    reload,
    refresh,
    toggle,
    toggleAll,
    EventListaSeleccionada,
  }
}
