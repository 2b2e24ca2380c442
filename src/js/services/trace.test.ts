/*
 * Checks that with the development flag on, a sign-in by card sends the card number in its query
 * but logs one line, holding just the method and the path.
 */
import { expect, it, vi } from 'vitest'
import { fakeErp } from './fakeErp'
import { callLoginNFC } from './shell/signIn'

vi.mock('@/js/common/constants', async original => ({
  ...(await original<object>()),
  IS_DEVELOPMENT: true,
}))
const erp = fakeErp()

it('traces a sign-in by card without the number of the card', async () => {
  const lines: unknown[] = []
  for (const level of ['log', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(line => void lines.push(line))
  await callLoginNFC(7101)
  expect(erp.requests[0]?.query).toEqual({ codigo: '7101' })
  expect(lines).toEqual(['POST-->/api/Login/LoginNFC'])
})
