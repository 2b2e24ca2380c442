/** The outputs page says these in Spanish whatever the language. */
export const SALIDA_TEXTS = {
  refresh: 'Actualizar',
  puntos: 'PUNTOS DE PALETIZADO',
  noPlanificaciones: 'Sin planificaciones',
  lotes: 'HISTÓRICO DE LOTES',
  salidas: 'SALIDAS DE PRODUCCIÓN',
  assign: 'Asignar',
  unassign: 'Desasignar',
}
