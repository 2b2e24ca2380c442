/*
 * Drives a batch panel around its list. Selecting another point clears the rows and loads again,
 * polling repeats the load quietly, and rows that arrive cause their custom operations to be
 * fetched in one grouped call. Rows may lack a batch here, and a load that leaves nothing to show
 * is passed on to the host as a failure flag.
 */
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { Partida } from '@tillora/common/traceability/partida'
import { watch } from 'vue'
import { useGroupedOperations } from '@/components/common/customOperations/useGroupedOperations'
import { usePolling } from '@/composables/usePolling'
import { usePartidasList, type PartidasSource } from './usePartidasList'

export interface PartidasPanelProps {
  /** In seconds, read once. It polls only above 0. */
  intervaloActualizacionAutomatica?: number
  puntoPaletizadoSeleccionado?: PuntoPaletizado | null
}

export interface LineaPanelProps extends PartidasPanelProps {
  lineaProduccionSeleccionada?: LineaProduccion | null
}

export interface LineaPanelEmits {
  (event: 'inicioCargaDatos' | 'finCargaDatos'): void
  (event: 'partidasActivas', partidas: Partida[]): void
}

interface Panel<Row> extends PartidasSource<Row> {
  /** The names under which the ERP keeps this panel's custom operations. */
  formName: string
  component: string
  /**
   * Called once the rows and the failure flag have been reset.
   */
  onCleared: () => void
}

/** What all batch panels do: follow the point, poll, and fetch the custom operations of their rows. */
export function usePartidasPanel<Row extends { Partida?: Partida }>(
  props: PartidasPanelProps,
  { formName, component, onCleared, ...source }: Panel<Row>,
) {
  // The rest of the options goes to the list untouched; only the names and the clean-up are used
  // here.
  const { rows, isLoading, hasFailed, load, clear } = usePartidasList(source)
  const operations = useGroupedOperations(formName, component)

  // The flag only decides whether the loading state is shown; the request is the same either way.
  const ActualizarDatos = (mostrarPrecarga = true) => load({ mostrarPrecarga })

  function RestablecerValores() {
    clear()
    onCleared()
  }

  /** The props of a row's `PCOperacionesPersonalizadas`. */
  const operationsOf = ({ Partida }: Row) => ({
    tipoEntidad: 1,
    entidad: { Id: Partida?.Id ?? 0 },
    formularioPadre: formName,
    componenteAplicacion: component,
    mostrarPrecarga: false,
    modoConsultaAgrupada: true,
    datos: operations.datos.value,
  })

  // Rows without a batch are dropped by the flattening: batches 5, none and 8 give [5, 8].
  // Clearing sets the rows to null, which fetches nothing.
  watch(rows, loaded => loaded?.length && operations.load(loaded.flatMap(({ Partida }) => Partida?.Id ?? [])))
  watch(
    () => props.puntoPaletizadoSeleccionado?.Id,
    () => {
      // Clearing also makes a reply still under way outdated, so the old point's rows cannot land
      // in the new list. The load must come after it, as it takes a newer turn.
      RestablecerValores()
      void ActualizarDatos()
    },
  )
  // A background load leaves the loading state off and does not toast a refusal.
  usePolling(
    () => load({ background: true }),
    Math.max(props.intervaloActualizacionAutomatica ?? 0, 0) * 1000,
  )

  return {
    rows,
    isLoading,
    hasFailed,
    isCustomized: operations.isCustomized,
    operationsOf,
    ActualizarDatos,
    RestablecerValores,
  }
}
