import type { ArticuloElaborado } from '@tillora/common/traceability/caja'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { isUnitLabel } from '@/components/common/palletFinder/usePaleSearch'
import { findOnPale } from '@/components/common/reading/findOnPale'
import { findCaja } from '@/components/common/reading/knownCaja'
import {
  tellRefusedCode,
  useLastReading,
  type ReadingOutcome,
} from '@/components/common/reading/useLastReading'
import {
  alertRefusal,
  tellNotSent,
  toastConnectionFailed,
  useErpCall,
  type ErpCall,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callAsociarArticuloElaboradoConPale,
  callEliminarAsociacionArticuloElaboradoConPaleActulizandoDatosOrigen,
  callObtenerArticulosElaboradosXNumeroSerie,
} from '@/js/services/traceability/cajas'
import {
  callObtenePalePorCodigoDeBarras,
  callObtenePalePorNumeroDeSerie,
} from '@/js/services/traceability/paletizado/pales'
import { callPartidasXArticuloNumeroSerie } from '@/js/services/traceability/procedimientos/cajas'
import { origenOf } from './cajaTexts'

/** A pallet's label holds its serial number or its own barcode. */
const callPale = (codigo: string, withContents: boolean) =>
  (isUnitLabel(codigo) ? callObtenePalePorCodigoDeBarras : callObtenePalePorNumeroDeSerie)(
    codigo,
    withContents,
    withContents,
  )

/**
 * A pallet that is filled box by box. The list is always the ERP's view of it. `expect`: the reader is to take boxes
 * from now on, or a pallet.
 */
export function usePaleFilling(expect: (next: 'caja' | 'pale') => void) {
  const pale = shallowRef<UnidadContenedora | null>(null)
  const erp: ErpCall = useErpCall({ subject: () => pale.value && `pale:${pale.value.Id}`, reload })
  const { lastReading, beginReading } = useLastReading()
  /** Null while they are not known. */
  const cajas = shallowRef<ArticuloElaborado[] | null>(null)
  /** Read for this pallet without a reply. */
  const unanswered = shallowRef<ReadingOutcome[]>([])
  const isListed = (codigo: string) => !!findCaja(cajas.value ?? [], codigo)
  /** Boxes whose reply was lost stay in sight until they are read again or taken off. */
  const missing = computed(() => unanswered.value.filter(({ codigo }) => !isListed(codigo)))
  const origen = ref('')
  const openCalls = ref(0)
  /** Boxes come faster than slow replies: each of these shows, unless it was asked for before what shows already. */
  const loads = { asked: 0, shown: 0 }
  /** What is read while a pallet is being checked waits for the verdict. */
  let checking: Promise<unknown> | undefined

  async function whileLoading(work: () => Promise<unknown>) {
    openCalls.value++
    await work().finally(() => openCalls.value--)
  }

  function reload() {
    const shown = pale.value
    if (!shown) return
    const load = ++loads.asked
    return whileLoading(async () => {
      const loaded = await erp.readAction(() => callObtenerArticulosElaboradosXNumeroSerie(shown.Id), {
        preloader: false,
        stillWanted: () => pale.value === shown && load > loads.shown,
        // The list says so. A toast would read as the refusal of the box before it.
        tellFailure: () => (cajas.value = null),
        // A pallet without boxes may be answered so: it holds up nobody.
        onRefused({ Mensaje }) {
          loads.shown = load
          cajas.value = []
          BkNotification.Toast(Mensaje)
        },
      })
      if (loaded === undefined) return
      loads.shown = load
      cajas.value = loaded ?? []
    })
  }

  async function loadOrigen(shown: UnidadContenedora) {
    const partidas = await erp.read(() => callPartidasXArticuloNumeroSerie(shown.Id), {
      preloader: false,
      stillWanted: () => pale.value === shown,
      tellFailure: () => BkNotification.Failure(t('production.boxReadings.originNotLoaded')),
    })
    if (partidas) origen.value = origenOf(partidas)
  }

  async function findPale(codigo: string) {
    const found = await erp.readAction(() => callPale(codigo, true), {
      preloader: t('codeScanner.info.validatingSerialNumber'),
    })
    if (found === undefined) return
    if (!found?.Id || !found.Existencias?.length)
      return void BkNotification.Alert(t('production.boxReadings.notInStock'), t('common.error'))
    pale.value = found
    expect('caja')
    return found
  }

  onScopeDispose(leavePale)

  function whileChecking<Result>(check: Promise<Result>) {
    const ending = check.finally(() => checking === ending && (checking = undefined))
    checking = ending
    return ending
  }

  const dropMissing = (codigo: string) =>
    (unanswered.value = unanswered.value.filter(other => other.codigo !== codigo))

  function leavePale() {
    if (missing.value.length) tellNotSent(missing.value.map(({ codigo }) => codigo).join(', '))
    unanswered.value = []
    pale.value = null
    cajas.value = null
    origen.value = ''
  }

  async function readPale(codigo: string) {
    if (checking) return readCaja(codigo)
    leavePale()
    lastReading.value = null
    const found = await whileChecking(findPale(codigo))
    if (found) await Promise.all([loadOrigen(found), reload()])
  }

  /** The next pallet's label, read while boxes are awaited: those after it are not for the one before. */
  async function refuseIfPale(codigo: string) {
    const found = await erp.readAction(() => callPale(codigo, false), {
      background: true,
    })
    if (!found?.Id) return false // An unknown number may give an empty unit.
    leavePale()
    expect('pale')
    tellRefusedCode(codigo, t('production.boxReadings.isPallet'))
    return true
  }

  /** Known before the ERP has refused it as a box, since the boxes after it are read meanwhile. */
  function mayBePale(codigo: string) {
    const isAsLong = (other?: string) => other?.length === codigo.length
    const isLikePale = isUnitLabel(codigo) || isAsLong(pale.value?.NumeroSerie)
    return isLikePale && !cajas.value?.some(caja => isAsLong(caja.CodigoBarras))
  }

  async function readCaja(codigo: string) {
    const reading = beginReading(codigo)
    while (checking) await checking // What was read in between may be the next pallet.
    if (mayBePale(codigo) && (await whileChecking(refuseIfPale(codigo))))
      return void (lastReading.value = null)
    const idPale = pale.value?.Id
    if (!idPale) {
      expect('pale')
      return reading.refuse(t('production.boxReadings.readPalletFirst'))
    }
    // Without a network its reason still holds: it may be booked.
    const earlier = missing.value.find(other => other.codigo === codigo)
    dropMissing(codigo)
    await whileLoading(async () => {
      // Calls of its own, without the page's lock: no box waits for another, and the ERP judges a repeated one.
      const { how } = await useErpCall().begin(
        steps =>
          steps.writeAction(
            () => callAsociarArticuloElaboradoConPale(idPale, true, [codigo]),
            reading.callOptions,
          ),
        { what: t('production.assignBoxesPallet.what.box', { code: codigo }) },
      ).ended
      if (how === 'done') reading.accept()
      else if (how === 'refused' && pale.value?.Id === idPale) await whileChecking(refuseIfPale(codigo))
      if (how !== 'unsent') await reload()
      if (pale.value?.Id !== idPale) return
      if (isListed(codigo)) reading.accept()
      else if (reading.isUnanswered())
        unanswered.value = [(how === 'unsent' && earlier) || reading.outcome, ...unanswered.value]
    })
  }

  function removeCaja(caja: ArticuloElaborado) {
    const code = caja.CodigoBarras
    const idPale = pale.value!.Id
    return erp.operation(
      async steps => {
        const title = t('production.boxReadings.remove.title')
        const text = `${code}\n${t('production.boxReadings.remove.question')}`
        if (!(await steps.ask(() => confirm({ title, text, danger: true, onSheet: true })))) return
        if (!(await findOnPale(steps, idPale, caja))) return
        cajas.value = []
        lastReading.value = null
        loads.shown = loads.asked
        await whileLoading(async () => {
          const call = () => callEliminarAsociacionArticuloElaboradoConPaleActulizandoDatosOrigen(code)
          const respuesta = await steps.writeReply(call, {
            preloader: false,
            tellFailure: toastConnectionFailed,
          })
          if (!respuesta) return
          if (!respuesta.Valor) alertRefusal(respuesta)
          await reload()
        })
      },
      { what: t('production.assignBoxesPallet.what.removeBox', { code }) },
    )
  }

  return {
    pale,
    cajas,
    missing,
    dropMissing,
    origen,
    lastReading,
    isLoading: computed(() => openCalls.value > 0),
    readPale,
    readCaja,
    removeCaja,
    reload,
  }
}
