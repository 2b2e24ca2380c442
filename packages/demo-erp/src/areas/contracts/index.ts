/*
 * Connects the contracts area to the server: it maps request paths to the save, delete and
 * download functions and bundles them with the seeds and the menu entry. Handlers hold little
 * logic of their own; they pass the data and the body on, then wrap the key of the saved record in
 * the accepted reply.
 */
import type { ContractBody, CropBody, FarmerBody, FieldBody } from '@tillora/common/contracts/entities'
import type { Area } from '../../area'
import { aceptada, below, del, post, rechazar } from '../../route'
import { descargar, type Consulta } from './descarga'
import { rutasGis } from './gis'
import {
  borrarFinca,
  borrarProveedor,
  guardarContrato,
  guardarCultivo,
  guardarFinca,
  guardarProveedor,
} from './guardar'
import { seed, seedLarge } from './seeds'

export { records } from './records'

/**
 * Adds the payload to the standard accepted answer. The field route passes JSON text as its Tag,
 * where the others shown pass objects, so its client has to parse it.
 */
const conTag = (Tag: unknown) => ({ ...aceptada(), Tag })

const routes = [
  ...below('/api/AppContratosCompraCampo', [
    post('/ObtenerConfiguracionInicial/', ({ datos }) => conTag(datos.configuracionContratos)),
    post<Consulta>('/SincronizarMaestros', ({ datos, body }) => conTag(descargar(datos, body))),
    post<ContractBody>('/EnviarContratoCompraCorrreo', ({ datos, body }) => {
      // Looks at the first record with that code. An unknown supplier and an empty address are
      // refused alike.
      if (!datos.proveedores.find(({ Codigo }) => Codigo === body.Provider)?.Email)
        rechazar('El proveedor no tiene correo electrónico.')
      // The same list receives contracts saved with SendEmail, so both ways of sending end up
      // together.
      datos.correosDeContratos.push(body)
      return aceptada()
    }),
  ]),
  ...below('/api/GestionNegocio', [
    post<FarmerBody>('/ProveedorGuardar/', ({ datos, body }) =>
      conTag({ Codigo: guardarProveedor(datos, body).Codigo }),
    ),
    del<{ id: string }>('/ProveedorBorrar/', ({ datos, body }) => aceptada(borrarProveedor(datos, body.id))),
  ]),
  ...below('/api/AgroComun', [
    post<FieldBody>('/FincaGuardar/', ({ datos, body }) =>
      conTag(JSON.stringify({ Id: guardarFinca(datos, body).Id })),
    ),
    post<{ id: number }>('/FincaBorrar/', ({ datos, body }) => aceptada(borrarFinca(datos, body.id))),
    post<CropBody>('/CultivoGuardar/', ({ datos, body }) =>
      aceptada({ Code: guardarCultivo(datos, body).code }),
    ),
    post<{ id: string }>('/CultivoBorrar/', ({ datos, body }) => {
      // Replaces the array instead of editing it, so a reference taken earlier goes stale. An
      // unknown code is still accepted.
      datos.cultivosDeFinca = datos.cultivosDeFinca.filter(({ code }) => code !== body.id)
      return aceptada()
    }),
  ]),
  ...below('/api/Compras', [
    post<ContractBody>('/ContratoCompraTantoAlzadoGuardar/', ({ datos, body }) =>
      conTag({ Id: guardarContrato(datos, body).id_external }),
    ),
    post<{ id: number }>('/ContratoCompraTantoAlzadoBorrar/', ({ datos, body }) => {
      // Contract ids are numbers and the comparison is strict, so an id sent as text would match
      // nothing.
      datos.contratosCompra = datos.contratosCompra.filter(({ id_external }) => id_external !== body.id)
      return aceptada()
    }),
  ]),
  ...rutasGis,
]

/**
 * The seeds are handed over as functions, to be run on whichever data set is being prepared.
 */
export const area: Area = {
  block: 49,
  seed,
  seedLarge,
  routes,
  menu: [
    {
      lugar: 320,
      Id: 9667,
      modulo: 7548,
      Formulario: '/commercialisation/contracts/frmContracts',
      nombres: ['Contratos de compra', 'Purchase contracts', "Contrats d'achat"],
    },
  ],
}
