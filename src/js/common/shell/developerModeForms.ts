import type { Modulo } from '@tillora/common/entorno'
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

interface KnownModule {
  Id?: number
  Name: string
  Submodules?: Record<string, KnownModule>
}

/** The catalogue of all forms, whatever the user's rights: the routes that have a `form`, by module. */
export function totalFormsOf(routes: PageRoute[]): Modulo[] {
  const toModulo = (known: KnownModule): Modulo => ({
    Id: known.Id ?? 0,
    Nombre: known.Name,
    Procesos: routes.flatMap(({ path, form }) =>
      form?.module === known ? { Id: form.Id ?? 0, Nombre: form.Name, Formulario: path } : [],
    ),
    SubModulos: withContent(Object.values(known.Submodules ?? {}).map(toModulo)),
  })
  return withContent(Object.values<KnownModule>(ModuleProcessMappings).map(toModulo))
}

/** The modules that have something to offer. */
export const withContent = (modulos: Modulo[] | null) =>
  Array.isArray(modulos)
    ? modulos.filter(({ Procesos, SubModulos }) => Procesos?.length || SubModulos?.length)
    : []

/** A page without an entry takes the name of the longest catalogue path that its own contains. */
export function getRouteNameByForm(route: string, forms: Modulo[]) {
  if (route === '/') return 'Dashboard'
  return forms
    .flatMap(modulo => [...(modulo.SubModulos ?? []), modulo])
    .flatMap(({ Procesos }) => Procesos ?? [])
    .sort((a, b) => b.Formulario.length - a.Formulario.length)
    .find(({ Formulario }) => route.includes(Formulario))?.Nombre
}
