/** Local time without a zone, as the ERP writes it. */
export function haceMinutos(minutos: number) {
  const fecha = new Date(Date.now() - minutos * 60_000)
  return new Date(fecha.getTime() - fecha.getTimezoneOffset() * 60_000).toISOString().slice(0, 19)
}

export const ahora = () => haceMinutos(0)

export const enDias = (dias: number, hora: string) => `${haceMinutos(-dias * 24 * 60).slice(0, 11)}${hora}:00`
