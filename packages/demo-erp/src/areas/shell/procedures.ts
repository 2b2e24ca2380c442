/*
 * Answers the lookups from which a user picks a work environment. `de` narrows the rows to one
 * parent, taken from the parameter named like the field, and what is left goes through `filtrar`
 * with the caller's filter.
 */
import { filtrar, type Llamada, type Procedimientos } from '../../procedure'

/** The rows whose field equals the parameter of the same name. */
const de = <Row>(rows: Row[], campo: keyof Row & string, { parametro }: Llamada) =>
  rows.filter(row => row[campo] === Number(parametro(campo)))

export const procedimientosEntorno: Procedimientos = {
  APPTILLORA_ObtenerOperacionesEntornoTrabajoXUsuario: llamada =>
    de(llamada.datos.operacionesEntorno, 'IdUsuario', llamada),

  APPTILLORA_GruposEmpresarialesXEntornoAccesible: ({ datos, parametro }) =>
    filtrar(datos.gruposEmpresariales, parametro('Filtro')),

  // With IdGrupoEmpresarial 1, the seeded companies 1 and 2 remain before the filter applies.
  APPTILLORA_EmpresasXEntornoAccesible: llamada =>
    filtrar(de(llamada.datos.empresas, 'IdGrupoEmpresarial', llamada), llamada.parametro('Filtro')),

  APPTILLORA_CentrosXEntornoAccesible: llamada =>
    filtrar(de(llamada.datos.centros, 'IdEmpresa', llamada), llamada.parametro('Filtro')),

  APPTILLORA_AlmacenesXGrupoEmpresarial: llamada =>
    filtrar(de(llamada.datos.almacenes, 'IdGrupoEmpresarial', llamada), llamada.parametro('Filtro')),
}
