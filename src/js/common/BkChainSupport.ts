/**
 * Shortens and strips strings; a cut text ends in three dots, which count towards the limit unless
 * that is below three.
 */
export const TextoLogitudMaxima = (texto: string, longitud: number) =>
  texto.length <= longitud ? texto : `${texto.slice(0, Math.max(longitud - 3, 0))}...`

export const EliminarEspaciosEnBlancoContenidosEnUnaCadena = (texto: string) => texto.replace(/\s/g, '')

export const EliminarCaracteresContenidosEnUnaCadena = (texto: string, caracteres: string) =>
  [...texto].filter(character => !caracteres.includes(character)).join('')
