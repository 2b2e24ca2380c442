/*
 * Handles sign-in by password or card, then tells the signed-in user the working environment and
 * the menu. Both ways of signing in end in `abrirSesion`, which records a token for the user's
 * code. Later requests carry that code as `usuario`, and `usuarioDe` turns it back into the stored
 * user. The menu is built from the flat process rows this user may open.
 */
import type { Entorno, Modulo } from '@tillora/common/entorno'
import { randomUUID } from 'node:crypto'
import type { Datos } from '../../data'
import { MODULOS, type FilaProceso, type IdModulo, type Nombres } from '../../menu'
import { ACCESO_INTERNO, INSTALACION } from './seeds/usuarios'
import { aceptada, get, open, post, rechazar, type Peticion } from '../../route'

/** Gives its token. */
export function abrirSesion(datos: Datos, usuario: string) {
  const token = `token-${randomUUID()}`
  datos.sesiones.push({ token, usuario })
  return token
}

/**
 * Looks the user up again on each request, so a user removed after signing in is refused.
 */
export const usuarioDe = ({ datos, usuario }: Pick<Peticion, 'datos' | 'usuario'>) =>
  datos.usuarios.find(({ Codigo }) => Codigo === usuario) ?? rechazar('El usuario ya no existe.')

/**
 * Keeps the order of first appearance, which decides the order of the menu, and drops the
 * undefined of rows without a submodule.
 */
const distintos = (ids: (IdModulo | undefined)[]) => [...new Set(ids)].filter(id => id !== undefined)

function menu(filas: FilaProceso[], idioma?: string): Modulo[] {
  // Any language other than 'en-GB' and 'fr-FR', or none at all, falls back to Spanish.
  const nombre = ([es, en, fr]: Nombres) => ({ 'en-GB': en, 'fr-FR': fr })[idioma ?? ''] ?? es
  // Without a submodule it takes only the rows that have none, so a process inside a submodule is
  // not listed again under its module.
  const grupo = (modulo: IdModulo, submodulo?: IdModulo) => ({
    Id: submodulo ?? modulo,
    Nombre: nombre(MODULOS[submodulo ?? modulo]),
    Procesos: filas
      .filter(fila => fila.modulo === modulo && fila.submodulo === submodulo)
      .map(({ Id, nombres, Formulario }) => ({ Id, Nombre: nombre(nombres), Formulario })),
  })

  return distintos(filas.map(fila => fila.modulo)).map(modulo => {
    const submodulos = distintos(filas.filter(fila => fila.modulo === modulo).map(fila => fila.submodulo))
    return { ...grupo(modulo), SubModulos: submodulos.map(submodulo => grupo(modulo, submodulo)) }
  })
}

export const rutasAcceso = [
  open(
    post<{ username?: string; password?: string } | null>('/api/Login/Authenticate', ({ body, datos }) => {
      const usuario = datos.usuarios.find(
        ({ Codigo, Clave }) => Codigo === body?.username && Clave === body.password,
      )
      // A failed password answers 401 with a message, while success answers with the bare token.
      if (!usuario) return Response.json({ Mensaje: 'Usuario o contraseña incorrectos.' }, { status: 401 })
      return abrirSesion(datos, usuario.Codigo)
    }),
  ),

  open(
    post('/api/Login/LoginNFC', ({ numero, datos }) => {
      const { Codigo } =
        datos.usuarios.find(({ Tarjeta }) => Tarjeta === numero('codigo')) ??
        rechazar('La tarjeta no es de ningún usuario.')
      // Unlike the password route, this one puts user and token as JSON text inside `Mensaje`, so
      // the caller has to parse that a second time.
      return { Mensaje: JSON.stringify({ Usuario: Codigo, Token: abrirSesion(datos, Codigo) }) }
    }),
  ),

  // No other ERP knows it: the app's pretend cards ask for it first.
  open(get('/api/apps/EsErpDePrueba', () => true)),

  open(
    post('/api/apps/ValidateInternalCredentials', ({ query }) =>
      query.username === ACCESO_INTERNO && query.password === ACCESO_INTERNO
        ? aceptada()
        : rechazar('Credenciales internas incorrectas.'),
    ),
  ),

  get('/api/apps/ObtenerEntornoUsuario', (peticion): Entorno => ({
    EntornoDeTrabajo: usuarioDe(peticion).Entorno,
    EntornoAccesible: { Id: 1 },
    Instalacion: INSTALACION,
  })),

  post('/api/Seguridad/ObtenerProcesosAccesibles', peticion => {
    const { Procesos } = usuarioDe(peticion)
    // A user without a `Procesos` list may open everything, but an empty list opens nothing.
    const accesibles = peticion.datos.procesos.filter(({ Id }) => Procesos?.includes(Id) ?? true)
    return menu(accesibles, peticion.query.idioma)
  }),
]
