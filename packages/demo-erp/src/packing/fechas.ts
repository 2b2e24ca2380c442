import dayjs from 'dayjs'

/** Local time without a zone, as the ERP writes it. */
export const enHoraLocal = (momento?: dayjs.ConfigType) => dayjs(momento).format('YYYY-MM-DDTHH:mm:ss')

export const haceMinutos = (minutos: number) => enHoraLocal(Date.now() - minutos * 60_000)

export const ahora = () => haceMinutos(0)

const JORNADA = 300

/** Today's work in the seeds: shortly after midnight the shift is squeezed, so that none of it lies on yesterday. */
export function hoyHaceMinutos(minutos: number) {
  const deHoy = dayjs().diff(dayjs().startOf('day'), 'minute', true)
  return haceMinutos(minutos > JORNADA ? minutos : minutos * Math.min(1, deHoy / JORNADA))
}

export const enDias = (dias: number, hora: string) =>
  `${dayjs().add(dias, 'day').format('YYYY-MM-DD')}T${hora}:00`
