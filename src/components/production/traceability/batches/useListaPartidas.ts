import type { Respuesta } from '@tillora/common/respuesta'
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import { nextTick, ref, shallowRef } from 'vue'
import { toastConnectionFailed, toastRefusal, useErpCall } from '@/composables/useErpCall'

type Peticion<Fila> = () => Promise<Respuesta<Fila[]>>

export interface OrigenPartidas<Fila> {
  /** Null while there is no line or point to ask for. */
  peticion: () => Peticion<Fila> | null
  ordenar?: (filas: Fila[]) => Fila[]
  alRecibir?: (filas: Fila[]) => void
  /** Told of the start and the end of every request. */
  emit?: (evento: 'inicioCargaDatos' | 'finCargaDatos') => void
}

type Consulta<Fila> = (id: number, cantidadFinalizadas: number) => Promise<Respuesta<Fila[]>>

/** The point's batches while one is selected, else the line's. */
export const dePuntoOLinea =
  <Fila>(dePunto: Consulta<Fila>, deLinea: Consulta<Fila>) =>
  (punto: PuntoPaletizado | null | undefined, linea: LineaProduccion | null | undefined, cantidad: number) =>
    linea ? () => (punto ? dePunto(punto.Id, cantidad) : deLinea(linea.Id, cantidad)) : null

/** A list of dumped batches, of a panel or of its popup. A failed load leaves it as it was. */
export function useListaPartidas<Fila>({ peticion, ordenar, alRecibir, emit }: OrigenPartidas<Fila>) {
  const { readAction, forget } = useErpCall()
  /** Null until the ERP has answered. */
  const filas = shallowRef<Fila[] | null>(null)
  const precarga = ref(false)
  let ultimaCarga: Promise<boolean>
  let turnos = 0

  async function pedir(background: boolean) {
    const turno = ++turnos
    await nextTick() // A host may ask in the very step in which it changes the point.
    const enviar = peticion()
    if (!enviar || turno !== turnos) return false
    emit?.('inicioCargaDatos')
    const recibidas = await readAction(enviar, {
      latest: 'partidas',
      preloader: false,
      background,
      tellFailure: toastConnectionFailed,
      onRefused: background ? undefined : toastRefusal,
    })
    if (recibidas !== undefined) {
      filas.value = ordenar?.(recibidas ?? []) ?? recibidas ?? []
      alRecibir?.(filas.value)
    }
    emit?.('finCargaDatos')
    return recibidas !== undefined
  }

  /** Whether the list was loaded. A load that another overtakes ends with that one. */
  async function cargar({ mostrarPrecarga = true, background = false } = {}) {
    precarga.value = mostrarPrecarga && !background
    ultimaCarga = pedir(background)
    for (;;) {
      const carga = ultimaCarga
      const cargada = await carga
      if (carga !== ultimaCarga) continue
      precarga.value = false
      return cargada
    }
  }

  function vaciar() {
    forget('partidas')
    filas.value = null
  }

  return { filas, precarga, cargar, vaciar }
}
