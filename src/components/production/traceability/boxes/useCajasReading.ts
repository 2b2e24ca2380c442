import type { ArticuloElaborado, RegistroActividad } from '@tillora/common/traceability/caja'
import { computed, ref } from 'vue'
import type { Reading } from '@/components/common/reading/useLastReading'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { t } from '@/js/i18n'
import { lookupCodigo, isActividadEtiqueta } from './cajaCodes'
import { findCaja, isPending, registrosOf } from './cajasList'
import { usePaleCajas, type CajasTarget } from './usePaleCajas'

/** Boxes alone; or with their workers' labels, each saved as it is read or all kept for one save. */
export type ReadingMode = 'cajasOnly' | 'oneByOne' | 'continuous'

export interface CajasReader {
  /** Back to boxes. Given a box, only when the reader is still at that one. */
  reset?: (cajaCodigo?: string) => void
  setActivityRegister?: (cajaCodigo: string, missing: number) => void
}

interface ReadingSetup extends CajasTarget {
  modo: ReadingMode
  etiquetasPerCaja: () => number
  /** What a box code must contain. */
  confeccionCodigo: () => string | undefined
  reader: () => CajasReader | null
}

/**
 * The reader follows the operator at once, and the ERP follows in turn: readings, saves and deletions go
 * through one queue, and a label carries the code of the box that it was read for.
 */
export function useCajasReading(setup: ReadingSetup) {
  const { idPale, modo, etiquetasPerCaja, confeccionCodigo, reader } = setup
  const { cajas, loadState, registros, ...pale } = usePaleCajas(setup)
  const { inTurn, dropWaiting, pending } = useReadingQueue()
  const isSaving = ref(false)
  /** From a code as it was read to the ERP's own for that box. */
  const acceptedCodes = new Map<string, string | undefined>()

  const enqueue = (task: () => unknown, codigo = '') => inTurn(task)(codigo)
  const isLastInQueue = () => pending.value <= 1
  const load = () => enqueue(pale.load)

  /** With the box as it is when its turn comes. */
  const withCaja = (cajaCodigo: string, task: (caja: ArticuloElaborado) => unknown, reading?: Reading) =>
    enqueue(() => {
      const caja = findCaja(cajas.value, cajaCodigo)
      if (caja) return task(caja)
      reading?.refuse(t('production.assignBoxesPallet.labelWithoutBox'))
    }, reading?.codigo)

  function refusalReason(codigo: string) {
    if (!idPale) return t('production.palletizing.assigningTag.noPalletStarted')
    if (!codigo.includes(confeccionCodigo() ?? ''))
      return t('production.assignBoxesPallet.invalidAssemblyToastText')
  }

  async function includeCaja(scanned: string, reading: Reading) {
    const codigo = lookupCodigo(scanned)
    const caja = await (modo === 'continuous'
      ? pale.note(codigo, reading)
      : pale.link(codigo, reading, { withEtiquetas: modo === 'oneByOne' }))
    if (caja) reading.accept()
    else reading.refuse()
    acceptedCodes.set(scanned, caja?.CodigoBarras)
    if (modo === 'cajasOnly' && isLastInQueue()) await pale.load()
    if (modo !== 'cajasOnly' && !caja && isLastInQueue()) reader()?.reset?.(scanned)
  }

  function readCaja(codigo: string, reading: Reading) {
    const reason = refusalReason(codigo)
    if (!reason) return enqueue(() => includeCaja(codigo, reading), codigo)
    reader()?.reset?.()
    reading.refuse(reason)
  }

  async function includeEtiqueta(reading: Reading, cajaCodigo: string) {
    const currentCaja = () => findCaja(cajas.value, acceptedCodes.get(cajaCodigo))
    const caja = currentCaja()
    if (!caja) {
      if (isLastInQueue()) reader()?.reset?.(cajaCodigo)
      return reading.refuse(t('production.assignBoxesPallet.labelWithoutBox'))
    }
    const isNew = await registros.note(caja, reading, { locally: modo === 'continuous' })
    if (isNew || !isLastInQueue()) return
    const missing = etiquetasPerCaja() - registrosOf(currentCaja() ?? caja).length
    if (missing > 0) reader()?.setActivityRegister?.(cajaCodigo, missing)
    else reader()?.reset?.()
  }

  function GuardarCajasPendientes() {
    if (isSaving.value) return
    isSaving.value = true
    enqueue(async () => {
      const savedOnes = await pale.savePending().finally(() => (isSaving.value = false))
      if (savedOnes && isLastInQueue()) reader()?.reset?.()
    })
  }

  function noteEtiqueta(cajaCodigo: string, reading: Reading) {
    if (isActividadEtiqueta(reading.codigo))
      withCaja(cajaCodigo, caja => registros.note(caja, reading), reading)
    else reading.refuse(t('production.info.errorExpectedRegistrationLabel'))
  }

  const removeRegistro = (cajaCodigo: string, registro: RegistroActividad) =>
    withCaja(cajaCodigo, async caja => {
      await registros.remove(caja, registro)
      if (registro.Id) await registros.load(caja)
    })

  if (idPale) load()

  return {
    cajas,
    loadState,
    isSaving,
    waitingCount: pending,
    pendingCajas: computed(() => cajas.value.filter(isPending)),
    load,
    readCaja,
    readEtiqueta: (etiqueta: string, cajaCodigo: string, reading: Reading) =>
      enqueue(() => includeEtiqueta(reading, cajaCodigo), etiqueta),
    removeCaja: (cajaCodigo: string) => withCaja(cajaCodigo, pale.remove),
    loadRegistros: (cajaCodigo: string) => withCaja(cajaCodigo, registros.load),
    noteEtiqueta,
    removeRegistro,
    GuardarCajasPendientes,
    discardUnsaved() {
      dropWaiting()
      pale.discardPending()
    },
  }
}
