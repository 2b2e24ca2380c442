import { rutasMaestros } from './maestros'

export const rutasConfeccion = [...rutasMaestros]
