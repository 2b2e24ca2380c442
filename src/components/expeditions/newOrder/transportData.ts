/*
 * Turns chosen fields of a loading order into an object that maps translated labels to values,
 * ready to be shown. Names without an entry in the table are dropped.
 */
import type { OrdenCarga } from '@tillora/common/sales/expedicion'
import { t } from '@/js/i18n'

/**
 * Each entry gives a pair of label and value, as Object.fromEntries needs. They are functions so
 * that the label is translated when asked for, not when the module loads.
 */
const FIELDS = {
  MuelleCarga: ({ MuelleCarga }: OrdenCarga) => [
    t('commercialization.common.loadingDock'),
    MuelleCarga?.Nombre,
  ],
  // The second name is used only when the first is null or undefined; an empty string would be
  // kept.
  Transportista: ({ Transportista }: OrdenCarga) => [
    t('common.carrier'),
    Transportista?.Sujeto.NombreCompleto ?? Transportista?.Sujeto.NombreSujeto,
  ],
  Matricula: ({ Matricula }: OrdenCarga) => [t('common.registration'), Matricula],
  Matricula2: ({ Matricula2 }: OrdenCarga) => [t('commercialization.common.secondRegistration'), Matricula2],
  Conductor: ({ Conductor }: OrdenCarga) => [t('commercialization.common.driver'), Conductor],
  Dni: ({ Dni }: OrdenCarga) => [t('commercialization.common.driverId'), Dni],
  Temperatura: ({ Temperatura }: OrdenCarga) => [t('commercialization.common.temperature'), Temperatura],
  Observaciones: ({ Observaciones }: OrdenCarga) => [
    t('commercialization.common.observations'),
    Observaciones,
  ],
} as const

/** The values of these fields, by their names on the screen. */
export const transportDataOf = (orden: OrdenCarga, fields: string[]) =>
  Object.fromEntries(
    fields.flatMap(field => (field in FIELDS ? [FIELDS[field as keyof typeof FIELDS](orden)] : [])),
  )
