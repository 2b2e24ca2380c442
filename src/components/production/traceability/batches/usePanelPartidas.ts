/*
 * Joins a batch list to its panel. A change of the selected point empties the list and loads it
 * anew, a timer refreshes it in the background, and each non-empty list that arrives triggers a
 * fetch of the custom operations for its batches. The host supplies the request and its own
 * clean-up, and gets back the list state with the functions to reload or reset it.
 */
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { Partida } from '@tillora/common/traceability/partida'
import { watch } from 'vue'
import { useGroupedOperations } from '@/components/common/customOperations/useGroupedOperations'
import { usePolling } from '@/composables/usePolling'
import { useListaPartidas, type OrigenPartidas } from './useListaPartidas'

export interface PanelPartidasProps {
  /** In seconds, read once. It polls only above 0. */
  intervaloActualizacionAutomatica?: number
  puntoPaletizadoSeleccionado?: PuntoPaletizado | null
}

export interface PanelLineaProps extends PanelPartidasProps {
  lineaProduccionSeleccionada?: LineaProduccion | null
}

export interface PanelLineaEmits {
  (evento: 'inicioCargaDatos' | 'finCargaDatos'): void
  (evento: 'partidasActivas', partidas: Partida[]): void
}

interface Panel<Fila> extends OrigenPartidas<Fila> {
  /** The names under which the ERP keeps this panel's custom operations. */
  formulario: string
  componente: string
  /**
   * Runs after the list has been emptied, for what the host itself keeps about the old rows.
   */
  alVaciar: () => void
}

/** What all batch panels do: follow the point, poll, and fetch the custom operations of their rows. */
export function usePanelPartidas<Fila extends { Partida: Partida }>(
  props: PanelPartidasProps,
  { formulario, componente, alVaciar, ...origen }: Panel<Fila>,
) {
  const { filas, precarga, cargar, vaciar } = useListaPartidas(origen)
  const operaciones = useGroupedOperations(formulario, componente)

  const ActualizarDatos = (mostrarPrecarga = true) => cargar({ mostrarPrecarga })

  function RestablecerValores() {
    vaciar()
    alVaciar()
  }

  /** The props of a row's `PCOperacionesPersonalizadas`. */
  const operacionesDe = ({ Partida }: Fila) => ({
    tipoEntidad: 1,
    entidad: { Id: Partida.Id },
    formularioPadre: formulario,
    componenteAplicacion: componente,
    mostrarPrecarga: false,
    modoConsultaAgrupada: true,
    datos: operaciones.datos.value,
  })

  // The list is replaced as a whole on each successful load, so a background refresh fetches the
  // operations again too. A null or empty list asks for none.
  watch(filas, nuevas => nuevas?.length && operaciones.load(nuevas.map(({ Partida }) => Partida.Id)))
  // It compares the Id, so a new object for the same point does not reload. It is not immediate
  // either: a point already selected at setup triggers nothing here.
  watch(
    () => props.puntoPaletizadoSeleccionado?.Id,
    () => {
      // Emptying comes first, so that the old point's rows are not shown while the new ones load.
      RestablecerValores()
      void ActualizarDatos()
    },
  )
  // Seconds become milliseconds: 30 gives 30000, while a missing or negative value gives 0.
  usePolling(
    () => cargar({ background: true }),
    Math.max(props.intervaloActualizacionAutomatica ?? 0, 0) * 1000,
  )

  return {
    filas,
    precarga,
    personalizado: operaciones.isCustomized,
    operacionesDe,
    ActualizarDatos,
    RestablecerValores,
  }
}
