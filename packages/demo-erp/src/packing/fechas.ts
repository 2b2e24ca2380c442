import dayjs from 'dayjs'

/** Local time without a zone, as the ERP writes it. */
export const enHoraLocal = (momento?: dayjs.ConfigType) => dayjs(momento).format('YYYY-MM-DDTHH:mm:ss')

export const haceMinutos = (minutos: number) => enHoraLocal(Date.now() - minutos * 60_000)

export const ahora = () => haceMinutos(0)

export const enDias = (dias: number, hora: string) =>
  `${dayjs().add(dias, 'day').format('YYYY-MM-DD')}T${hora}:00`
