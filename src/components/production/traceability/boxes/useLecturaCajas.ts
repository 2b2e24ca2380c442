import type { ArticuloElaborado, RegistroActividad } from '@tillora/common/traceability/caja'
import { computed, ref } from 'vue'
import { createReading, tellRefusedCode, type Reading } from '@/components/common/reading/useLastReading'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { t } from '@/js/i18n'
import { codigoDeBusqueda, esEtiquetaActividad } from './codigos'
import { buscarCaja, esPendiente, registrosDe } from './listaCajas'
import { useCajasPale } from './useCajasPale'

/** Boxes alone; or with their workers' labels, each saved as it is read or all kept for one save. */
export type ModoLectura = 'soloCajas' | 'unaAUna' | 'continua'

export interface LectorCajas {
  /** Back to boxes. Given a box, only when the reader is still at that one. */
  reset?: (codigoCaja?: string) => void
  setActivityRegister?: (codigoCaja: string, faltan: number) => void
}

interface Lectura {
  idPale?: number
  modo: ModoLectura
  etiquetasPorCaja: () => number
  /** What a box code must contain. */
  codigoConfeccion: () => string | undefined
  lector: () => LectorCajas | null
}

/**
 * The reader follows the operator at once, and the ERP follows in turn: readings, saves and deletions go
 * through one queue, and a label carries the code of the box that it was read for.
 */
export function useLecturaCajas({ idPale, modo, etiquetasPorCaja, codigoConfeccion, lector }: Lectura) {
  const { cajas, carga, registros, ...pale } = useCajasPale(idPale ?? 0)
  const { inTurn, dropWaiting, pending } = useReadingQueue()
  const guardando = ref(false)
  /** From a code as it was read to the ERP's own for that box. */
  const aceptadas = new Map<string, string | undefined>()

  const enTurno = (tarea: () => unknown, codigo = '') => inTurn(tarea)(codigo)
  const nadieEspera = () => pending.value <= 1
  const cargar = () => enTurno(pale.cargar)

  /** With the box as it is when its turn comes. */
  const conCaja = (codigoCaja: string, tarea: (caja: ArticuloElaborado) => unknown, codigo?: string) =>
    enTurno(() => {
      const caja = buscarCaja(cajas.value, codigoCaja)
      if (caja) return tarea(caja)
      if (codigo) tellRefusedCode(codigo, t('production.assignBoxesPallet.labelWithoutBox'))
    }, codigo)

  function motivoDeRechazo(codigo: string) {
    if (!idPale) return t('production.palletizing.assigningTag.noPalletStarted')
    if (!codigo.includes(codigoConfeccion() ?? ''))
      return t('production.assignBoxesPallet.invalidAssemblyToastText')
  }

  async function incluirCaja(leido: string, reading: Reading) {
    const codigo = codigoDeBusqueda(leido)
    const caja = await (modo === 'continua'
      ? pale.anotar(codigo)
      : pale.asociar(codigo, reading, { conEtiquetas: modo === 'unaAUna' }))
    if (caja) reading.accept()
    else reading.refuse()
    aceptadas.set(leido, caja?.CodigoBarras)
    if (modo === 'soloCajas' && nadieEspera()) await pale.cargar()
    if (modo === 'unaAUna' && !caja && nadieEspera()) lector()?.reset?.(leido)
  }

  function leerCaja(codigo: string, reading: Reading) {
    const motivo = motivoDeRechazo(codigo)
    if (!motivo) return enTurno(() => incluirCaja(codigo, reading), codigo)
    lector()?.reset?.()
    reading.refuse(motivo)
  }

  async function incluirEtiqueta(reading: Reading, codigoCaja: string) {
    const cajaLeida = () => buscarCaja(cajas.value, aceptadas.get(codigoCaja))
    const caja = cajaLeida()
    if (!caja) {
      if (nadieEspera()) lector()?.reset?.(codigoCaja)
      return reading.refuse(t('production.assignBoxesPallet.labelWithoutBox'))
    }
    const esNueva = await registros.anotar(caja, reading, { enLocal: modo === 'continua' })
    if (esNueva || !nadieEspera()) return
    const faltan = etiquetasPorCaja() - registrosDe(cajaLeida() ?? caja).length
    if (faltan > 0) lector()?.setActivityRegister?.(codigoCaja, faltan)
    else lector()?.reset?.()
  }

  function GuardarCajasPendientes() {
    if (guardando.value) return
    guardando.value = true
    enTurno(async () => {
      const guardadas = await pale.guardarPendientes().finally(() => (guardando.value = false))
      if (guardadas && nadieEspera()) lector()?.reset?.()
    })
  }

  function anotarEtiqueta(codigoCaja: string, etiqueta: string) {
    const reading = createReading(etiqueta)
    if (esEtiquetaActividad(etiqueta)) conCaja(codigoCaja, caja => registros.anotar(caja, reading), etiqueta)
    else reading.refuse(t('production.info.errorExpectedRegistrationLabel'))
  }

  const eliminarRegistro = (codigoCaja: string, registro: RegistroActividad) =>
    conCaja(codigoCaja, async caja => {
      await registros.eliminar(caja, registro)
      if (registro.Id) await registros.cargar(caja)
    })

  if (idPale) cargar()

  return {
    cajas,
    carga,
    guardando,
    enEspera: pending,
    pendientes: computed(() => cajas.value.filter(esPendiente)),
    cargar,
    leerCaja,
    leerEtiqueta: (etiqueta: string, codigoCaja: string, reading: Reading) =>
      enTurno(() => incluirEtiqueta(reading, codigoCaja), etiqueta),
    quitarCaja: (codigoCaja: string) => conCaja(codigoCaja, pale.quitar),
    cargarRegistros: (codigoCaja: string) => conCaja(codigoCaja, registros.cargar),
    anotarEtiqueta,
    eliminarRegistro,
    GuardarCajasPendientes,
    descartarEspera: dropWaiting,
  }
}
