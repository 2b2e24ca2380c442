import type { FamiliaArticulo } from './articulo'
import type { Partida } from './partida'

function sonAfines(una: FamiliaArticulo, otra: FamiliaArticulo) {
  if (una.Id === otra.Id) return true
  const [superior, otraSuperior] = [una.FamiliaNivelSuperior, otra.FamiliaNivelSuperior]
  return (
    !!superior &&
    superior.Id === otraSuperior?.Id &&
    superior.EsFiltroEnAsignacionPartidasOrigenTrazabilidad ===
      otraSuperior.EsFiltroEnAsignacionPartidasOrigenTrazabilidad
  )
}

/** A check that cannot be made passes: no family, or the batches are not known yet. */
export const VerificarExistePartidaActivaParaFamilia = (
  partidasActivas: readonly Partida[] | null | undefined,
  familia: FamiliaArticulo | null | undefined,
) =>
  !familia ||
  !partidasActivas ||
  partidasActivas.some(({ Articulo }) => Articulo?.Familia && sonAfines(familia, Articulo.Familia))
