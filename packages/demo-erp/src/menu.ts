export type Nombres = [es: string, en: string, fr: string]

/** Names of modules and submodules. The menu has only those with a process. */
export const MODULOS = {
  7529: ['Control de Producción', 'Production control', 'Contrôle de production'],
  7540: ['Paletizado', 'Palletizing', 'Palettisation'],
  9586: ['Producción Individual', 'Individual production', 'Production individuelle'],
  7541: ['Control de Presencia', 'Attendance control', 'Contrôle de présence'],
  7546: ['Control de Actividades', 'Activity control', 'Contrôle des activités'],
  7548: ['Comercializadora', 'Trading', 'Commercialisation'],
  8551: ['Reparaciones', 'Repairs', 'Réparations'],
  9570: ['Informes', 'Reports', 'Rapports'],
  9576: ['Almacén', 'Warehouse', 'Entrepôt'],
  9632: ['Alhóndigas', 'Auctions', 'Enchères'],
} satisfies Record<number, Nombres>

export type IdModulo = keyof typeof MODULOS

export interface FilaProceso {
  Id: number
  modulo: IdModulo
  submodulo?: IdModulo
  /** The path of its page. */
  Formulario: string
  nombres: Nombres
}

/** A page that a user opens from the menu. The rows of all the areas are sorted by `lugar`. */
export type FilaMenu = FilaProceso & { lugar: number }
