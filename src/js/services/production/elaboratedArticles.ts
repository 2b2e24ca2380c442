import type { CajaDeLinea } from '@tillora/common/production/cajasDeLinea'
import type { Respuesta, RespuestaValidacion } from '@tillora/common/respuesta'
import type { ArticuloElaborado } from '@tillora/common/traceability/caja'
import { ApiModule, resource } from '@/js/services/api'
import type { Once } from '@/js/services/once'

const { post, del } = resource(`${ApiModule.Production}/IndividualProduction`)

/** New boxes have no code yet, and their position from 1 as `Id`. */
export const callNewElaboratedArticle = (
  boxes: Omit<ArticuloElaborado, 'CodigoBarras' | 'IdUnicoCodigoBarras'>[],
) => post<Once<RespuestaValidacion>>('/ElaboratedArticles', {}, boxes)

/** `Tag` tells of each box. The ERP need not judge them all together as well. */
export const callRemoveElaboratedArticle = async (
  boxes: CajaDeLinea[],
): Promise<Respuesta<never, { OK: CajaDeLinea[]; ERROR: CajaDeLinea[] }>> => ({
  Valor: true,
  Mensaje: null,
  ...(await del<object | null>('/ElaboratedArticles', {}, boxes)),
})

/** `tag` has those that were allocated. */
export const callExecuteAllocationOfTheElementsManufactured = (boxes: CajaDeLinea[]) =>
  post<RespuestaValidacion<CajaDeLinea[]>>('/ExecuteAllocationOfTheElementsManufactured', {}, boxes)

export const callRemoveElementsAssociationManufacturedFromAPallet = (boxes: ArticuloElaborado[]) =>
  del<unknown>('/RemoveElementsAssociationManufacturedFromAPallet', {}, boxes)
