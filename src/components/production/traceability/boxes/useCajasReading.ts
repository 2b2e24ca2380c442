import type { ArticuloElaborado, RegistroActividad } from '@tillora/common/traceability/caja'
import { computed, ref } from 'vue'
import type { Reading } from '@/components/common/reading/useLastReading'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { cajaSubject, codigoOf, lookupCodigo, isActividadEtiqueta } from './cajaCodes'
import { findCaja, pendingOf, registrosOf } from './cajasList'
import { whatRemoval } from './useCajaRegistros'
import { usePaleCajas, type CajasTarget } from './usePaleCajas'

/**
 * Boxes alone; or with their workers' labels, each saved as it is read or all kept for one save. `saveOnly`: the pallet
 * is no longer in progress, and what was read for it waits.
 */
export type ReadingMode = 'cajasOnly' | 'oneByOne' | 'continuous' | 'saveOnly'

export interface CajasReader {
  /** The box whose labels are being read, by its code as it was read. */
  cajaCodigo?: string
  /** Back to boxes. Given a box, only when the reader is still at that one. */
  reset?: (cajaCodigo?: string) => void
  setActivityRegister?: (cajaCodigo: string, missing: number) => void
}

const whatCaja = (code: string) => t('production.assignBoxesPallet.what.box', { code })
const whatEtiqueta = (label: string, box: string) =>
  t('production.assignBoxesPallet.what.label', { label, box })

interface ReadingSetup extends CajasTarget {
  modo: ReadingMode
  etiquetasPerCaja: () => number
  /** What a box code must contain. */
  confeccionCodigo: () => string | undefined
  reader: () => CajasReader | null
}

/**
 * The reader follows the operator at once, and the ERP follows in turn. What is read for one box, or done with it, is
 * sent in that order, and no box waits for another. A label carries the code of the box that it was read for.
 */
export function useCajasReading(setup: ReadingSetup) {
  const { idPale, modo, etiquetasPerCaja, confeccionCodigo, reader } = setup
  const { cajas, loadState, registros, ...pale } = usePaleCajas(setup)
  const { inTurn, dropWaiting, pending, isPendingAt } = useReadingQueue()
  const isSaving = ref(false)
  /** From a code as it was read to the ERP's own for that box. */
  const acceptedCodes = new Map<string, string | undefined>()
  /** Only its outcome may still change what the reader expects. None once a box has been changed without a reading. */
  let newest: Reading | undefined

  const load = () => inTurn(() => pale.load())('')

  /** One operation at a box, after those before it. */
  function atCaja(
    codigo: string,
    what: string | null,
    work: (steps: ErpSteps) => Promise<unknown>,
    reading?: Reading,
  ) {
    newest = reading
    const caja = lookupCodigo(codigo)
    async function begin() {
      await useErpCall().begin(work, { what, subject: cajaSubject(caja) }).ended
      // Still waiting: the work could not begin.
      if (reading?.outcome.state === 'waiting') reading.refuse(t('common.stillWaiting'))
    }
    inTurn(begin, caja, what)(reading?.codigo ?? '')
  }

  /** The reader stays at a box for as long as that lacks labels. */
  function expectMissingEtiquetas(cajaCodigo: string) {
    const caja = findCaja(cajas.value, acceptedCodes.get(cajaCodigo))
    const missing = caja ? etiquetasPerCaja() - registrosOf(caja).length : 0
    if (missing > 0) reader()?.setActivityRegister?.(cajaCodigo, missing)
    else reader()?.reset?.()
  }

  // What the reader reads: boxes, and labels for the box that it is at.

  function refusalReason(codigo: string) {
    if (!idPale) return t('production.palletizing.assigningTag.noPalletStarted')
    if (!codigo.includes(confeccionCodigo() ?? ''))
      return t('production.assignBoxesPallet.invalidAssemblyToastText')
  }

  async function includeCaja(steps: ErpSteps, scanned: string, reading: Reading) {
    const codigo = lookupCodigo(scanned)
    const caja = await (modo === 'continuous'
      ? pale.note(steps, codigo, reading)
      : pale.link(steps, codigo, reading, { withEtiquetas: modo === 'oneByOne' }))
    if (caja) reading.accept()
    else reading.refuse()
    if (reading.isUnanswered() && !caja) pale.keepUnanswered(codigo, reading)
    acceptedCodes.set(scanned, caja && codigoOf(caja))
    const isLastInQueue = pending.value <= 1
    if (modo === 'cajasOnly' && isLastInQueue && !reading.isUnsent()) await pale.load(steps)
    if (modo !== 'cajasOnly' && !caja && newest === reading) reader()?.reset?.(scanned)
  }

  function readCaja(codigo: string, reading: Reading) {
    const reason = refusalReason(codigo)
    if (!reason)
      return atCaja(codigo, whatCaja(codigo), steps => includeCaja(steps, codigo, reading), reading)
    reader()?.reset?.()
    reading.refuse(reason)
  }

  async function includeEtiqueta(steps: ErpSteps, cajaCodigo: string, reading: Reading) {
    const caja = findCaja(cajas.value, acceptedCodes.get(cajaCodigo))
    if (!caja) {
      if (newest === reading) reader()?.reset?.(cajaCodigo)
      return reading.refuse(t('production.assignBoxesPallet.labelWithoutBox'))
    }
    const isNew = await registros.note(steps, caja, reading, { locally: modo === 'continuous' || !caja.Id })
    if (!isNew && newest === reading) expectMissingEtiquetas(cajaCodigo)
  }

  function readEtiqueta(etiqueta: string, cajaCodigo: string, reading: Reading) {
    const what = whatEtiqueta(etiqueta, cajaCodigo)
    atCaja(cajaCodigo, what, steps => includeEtiqueta(steps, cajaCodigo, reading), reading)
  }

  // What is done by hand to a box in the list, which may be the one that the reader is at.

  function byHand(
    codigo: string,
    what: string | null,
    task: (steps: ErpSteps, caja: ArticuloElaborado) => Promise<unknown>,
    reading?: Reading,
  ) {
    async function work(steps: ErpSteps) {
      const caja = findCaja(cajas.value, codigo)
      if (!caja) return reading?.refuse(t('production.assignBoxesPallet.labelWithoutBox'))
      await task(steps, caja)
      const atHand = reader()?.cajaCodigo
      if (newest === reading && atHand && findCaja([caja], acceptedCodes.get(atHand)))
        expectMissingEtiquetas(atHand)
    }
    atCaja(codigo, what, work, reading)
  }

  const loadRegistros = (codigo: string) =>
    atCaja(codigo, null, async steps => {
      const caja = findCaja(cajas.value, codigo)
      if (caja) await registros.load(steps, caja)
    })

  function noteEtiqueta(cajaCodigo: string, reading: Reading) {
    const { codigo } = reading
    if (!isActividadEtiqueta(codigo))
      return reading.refuse(t('production.info.errorExpectedRegistrationLabel'))
    const what = whatEtiqueta(codigo, cajaCodigo)
    byHand(cajaCodigo, what, (steps, caja) => registros.note(steps, caja, reading), reading)
  }

  const removeCaja = (code: string) =>
    byHand(code, t('production.assignBoxesPallet.what.removeBox', { code }), pale.remove)

  const removeRegistro = (cajaCodigo: string, registro: RegistroActividad) =>
    byHand(cajaCodigo, whatRemoval(registro, cajaCodigo), async (steps, caja) => {
      await registros.remove(steps, caja, registro)
      if (registro.Id) await registros.load(steps, caja)
    })

  function GuardarCajasPendientes() {
    if (isSaving.value) return
    isSaving.value = true
    newest = undefined
    inTurn(async () => {
      const isSaved = await pale.savePending().finally(() => (isSaving.value = false))
      if (isSaved && !newest) reader()?.reset?.()
    })('')
  }

  if (idPale) load()

  return {
    cajas,
    loadState,
    isSaving,
    waitingCount: pending,
    isBeingRead: ({ CodigoBarras, IdUnicoCodigoBarras }: ArticuloElaborado) =>
      [CodigoBarras, IdUnicoCodigoBarras].some(codigo => isPendingAt(lookupCodigo(codigo))),
    pendingCajas: computed(() => pendingOf(cajas.value)),
    load,
    readCaja,
    readEtiqueta,
    removeCaja,
    loadRegistros,
    noteEtiqueta,
    removeRegistro,
    GuardarCajasPendientes,
    discardUnsaved() {
      dropWaiting()
      pale.discardPending()
    },
  }
}
