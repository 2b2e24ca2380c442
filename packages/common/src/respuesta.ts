declare const carga: unique symbol

/** Reply of an action endpoint. On success `Mensaje` is the JSON text of a `Carga`, on failure the text for the user. */
export interface Respuesta<Carga = unknown, Tag = unknown> {
  Valor: boolean
  Mensaje: string | null
  Tag?: Tag
  /** Compared by `hasCodigo`. */
  Codigo?: string | number | null
  /** Only for the compiler: remembers what `Mensaje` holds. */
  readonly [carga]?: Carga
}

/** The lower-case envelope of some endpoints. */
export interface RespuestaValidacion<Tag = unknown> {
  valor: boolean
  mensaje: string | null
  id?: number
  tag?: Tag
  respuestasValidacion?: { valor: boolean; mensaje: string }[] | null
}

export type Envelope = Respuesta | RespuestaValidacion

/** Either envelope in the upper-case form, so that screens know only one. */
export type Verdict<Reply> =
  Reply extends RespuestaValidacion<infer Tag>
    ? Respuesta<unknown, Tag> & Omit<Reply, 'valor' | 'mensaje' | 'tag'>
    : Reply

/** Of a refusal that judges its records one by one, and so says nothing of the whole. */
const reasonsOf = ({ respuestasValidacion }: Partial<RespuestaValidacion>) =>
  (respuestasValidacion ?? []).flatMap(({ valor, mensaje }) => (valor || !mensaje ? [] : mensaje)).join('\n')

/** Undefined when the reply is no envelope. */
export function verdictOf(reply: unknown): Respuesta | undefined {
  if (typeof (reply as Respuesta | null)?.Valor === 'boolean') return reply as Respuesta
  const { valor, mensaje, tag, ...rest } = (reply ?? {}) as RespuestaValidacion
  if (typeof valor === 'boolean')
    return { ...rest, Valor: valor, Mensaje: valor ? mensaje : mensaje || reasonsOf(rest), Tag: tag }
}

/** The ERP sends "214" as well as 214. */
export const hasCodigo = ({ Codigo }: Pick<Respuesta, 'Codigo'>, codigo: number) =>
  `${Codigo}` === `${codigo}`

/** Null for an empty `Mensaje`; throws when it is no JSON. */
export const cargaDe = <Carga>({ Mensaje }: Respuesta<Carga>) => JSON.parse(Mensaje || 'null') as Carga | null

/** For the reply to a write, which has succeeded whatever `Mensaje` holds. */
export function cargaLegibleDe<Carga>(respuesta: Respuesta<Carga>) {
  try {
    return cargaDe(respuesta)
  } catch {
    return null
  }
}

export interface ParametroSP {
  NombreParametro: string
  Valor: string | number | boolean | Date | null | undefined
}

/** A procedure's parameters, in the order in which they are written. */
export const parametrosSP = (valores: Record<string, ParametroSP['Valor']>): ParametroSP[] =>
  Object.entries(valores).map(([NombreParametro, Valor]) => ({ NombreParametro, Valor }))

/** A procedure for the search field. Its first parameter is the filter, and holds a prefix such as "q:". */
export interface SPApp<Row = unknown> {
  NombreSP: string
  Parametros: ParametroSP[]
  EntidadMapear: string
  /** Only for the compiler: remembers what the rows are. */
  readonly [carga]?: Row
}

/** A `Date` travels as ISO text in UTC; a text travels as it is. */
export type Fecha = Date | string
