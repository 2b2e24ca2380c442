/*
 * Fetches the master data for selection lists, such as families, articles, brands, customers and
 * packagings, through stored procedures. Group ids typed `Ids | undefined` are not optional: the
 * caller has to pass `undefined` openly when there is no group.
 */
import { parametrosSP } from '@tillora/common/respuesta'
import type { Articulo, FamiliaArticulo, Marca } from '@tillora/common/traceability/articulo'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import type { UsuarioLineaProduccion } from '@tillora/common/traceability/linea'
import type { ClienteDePedido } from '@tillora/common/traceability/pedido'
import { callExecuteSPERP } from '@/js/services/procedures'
import type { Ids } from '../resources'

// `filtro` is "q:" and the text to look for; "q:" alone gives the whole list.

export const callFamiliasArticuloXIdGrupoEmpresarialXArticulo = (
  filtro: string,
  idsGrupoEmpresarial: Ids | undefined,
  idsArticulo: Ids = '',
) =>
  callExecuteSPERP<FamiliaArticulo>(
    'APPTILLORA_FamiliasArticuloXIdGrupoEmpresarialXArticulo',
    parametrosSP({ filtro, idsGrupoEmpresarial, idsArticulo }),
    'Comun.FamiliaArticuloJSON',
  )

export const callFamiliasArticuloXFincaCultivoActivo = (idFinca: number) =>
  callExecuteSPERP<FamiliaArticulo>(
    'APPTILLORA_FamiliasArticuloXFincaCultivoActivo',
    parametrosSP({ idFinca }),
    'Comun.FamiliaArticuloJSON',
  )

/**
 * The article type may be a number or numeric text such as "4", but the type rejects a list like
 * "4,5". `fecha` is the client's clock at the moment of the call, so the same arguments can give
 * another result later.
 */
export const callArticulosXTipoArticulo = (
  filtro: string,
  tipoArticulo: number | `${number}`,
  idEmpresa: number | undefined,
  materiPrimaCheck: 0 | 1 = 0,
) =>
  callExecuteSPERP<Articulo>(
    'APPTILLORA_ArticulosXTipoArticulo',
    parametrosSP({ filtro, tipoArticulo, idEmpresa, fecha: new Date(), materiPrimaCheck }),
    'Comun.ArticuloJSON',
  )

/**
 * Uses the same filter and group parameters as the family search, without article ids.
 */
export const callMarcasXIdGrupoEmpresarial = (filtro: string, idsGrupoEmpresarial: Ids | undefined) =>
  callExecuteSPERP<Marca>(
    'APPTILLORA_MarcasXIdGrupoEmpresarial',
    parametrosSP({ filtro, idsGrupoEmpresarial }),
    'Comun.MarcaJSON',
  )

/**
 * Takes named options, and the final `= {}` lets it be called with no argument at all. The cast
 * gives the empty default its element type, so that callers can pass numbers. Group ids are joined
 * here, [3, 7] becoming "3,7", while the other searches expect text already joined. Customer
 * blocks are checked against the client's current time.
 */
export const callFetchClientsXEnterpriseGroup = ({
  filter = '',
  enterpriseGroupIds = [] as number[],
  companyId = 0,
  sellerSubjectId = 0,
} = {}) =>
  callExecuteSPERP<ClienteDePedido>(
    'APPTILLORA_ClientesXIdGrupoEmpresarial',
    parametrosSP({
      filtro: filter,
      idsGrupoEmpresarial: enterpriseGroupIds.join(),
      idEmpresa: companyId,
      fechaComprobacionBloqueos: new Date(),
      idSujetoVendedor: sellerSubjectId,
    }),
    'Comun.ClienteJSON',
  )

/** Customer 0 gives the generic ones. */
export const callConfeccionesXClientes = (IdCliente: number) =>
  callExecuteSPERP<Confeccion>(
    'APPTillora_ConfeccionesXClientes',
    parametrosSP({ IdCliente }),
    'Comun.ConfeccionJSON',
  )

/**
 * Looks up by the user's code, not by a numeric id.
 */
export const callUsuarioLineaProduccionXUsuario = (codigo: string) =>
  callExecuteSPERP<UsuarioLineaProduccion>(
    'APPTILLORA_UsuarioLineaProduccionXUsuario',
    parametrosSP({ codigo }),
    'Produccion.UsuarioLineaProduccionJSON',
  )
