/*
 * Drives the scanner against a fake barcode plugin that holds the lenses, the permission, the
 * pending start and the lens that runs. The tests call the plugin's listeners by hand to show
 * codes or errors, and read fake.running to learn whether the camera is on. The scanner is one
 * shared object that adds its listeners once, so they carry over from test to test, while its
 * opening and the fake's settings are reset before each.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { cameraScanner as camera } from './cameraScanner'

const fake = vi.hoisted(() => ({
  listeners: {} as Record<string, (event: unknown) => void>,
  lenses: [] as string[],
  permission: Promise.resolve('granted'),
  starting: Promise.resolve(),
  running: undefined as string | undefined,
}))

vi.mock('@capacitor-mlkit/barcode-scanning', () => ({
  LensFacing: { Back: 'BACK', Front: 'FRONT' },
  BarcodeScanner: {
    isSupported: async () => ({ supported: fake.lenses.length > 0 }),
    requestPermissions: async () => ({ camera: await fake.permission }),
    addListener: async (name: string, listener: () => void) => (fake.listeners[name] = listener),
    async startScan({ lensFacing }: { lensFacing: string }) {
      // A start first ends what runs. After a failed switch the camera is therefore off until the
      // scanner starts the earlier lens again.
      fake.running = undefined
      await fake.starting
      if (!fake.lenses.includes(lensFacing)) throw new Error('No such camera')
      fake.running = lensFacing
    },
    stopScan: async () => void (fake.running = undefined),
    isTorchAvailable: async () => ({ available: true }),
    isTorchEnabled: async () => ({ enabled: false }),
  },
}))

const see = (...codes: string[]) =>
  fake.listeners.barcodesScanned!({ barcodes: codes.map(rawValue => ({ rawValue })) })
/**
 * A timer fires after the promise steps already queued, so the starts and stops in line are
 * through by then.
 */
const settle = () => new Promise(resolve => setTimeout(resolve))

beforeEach(async () => {
  camera.release()
  await settle()
  Object.assign(fake, {
    lenses: ['BACK', 'FRONT'],
    permission: Promise.resolve('granted'),
    starting: Promise.resolve(),
  })
})

// With only a front camera, the start at the back throws and the second try runs FRONT. An answer
// other than granted, even one that would allow asking again, counts as denied. Without a lens the
// plugin is not supported, and prepare ends before it asks for the permission.
it.each([
  [['BACK', 'FRONT'], 'granted', 'authorized', 'BACK'],
  [['FRONT'], 'granted', 'authorized', 'FRONT'],
  [['BACK'], 'prompt-with-rationale', 'denied', undefined],
  [[], 'granted', 'absent', undefined],
])('with the cameras %j and the permission %s it is %s', async (lenses, permission, access, running) => {
  Object.assign(fake, { lenses, permission })
  expect(await camera.prepare()).toBe(access)
  expect(fake.running).toBe(running)
})

it('answers each request once, with what is seen after it', async () => {
  await camera.prepare()
  see('before')
  const first = camera.scan()
  // The first code that is not empty answers, so A wins over B. The codes before and between are
  // lost: one finds no request, the other a request that is already settled.
  see('', 'A', 'B')
  see('between')
  const second = camera.scan()
  see('C')
  const third = camera.scan()
  fake.listeners.scanError!({ message: 'Broken' })
  await expect(third).rejects.toThrow('Broken')
  expect([await first, await second]).toEqual(['A', 'C'])
})

// Only a leading ]C1 is cut off. Further on, the same characters belong to the code.
it.each([
  [']C100384000000000000017', '00384000000000000017'],
  ['A]C1', 'A]C1'],
])('gives %s as %s', async (seen, code) => {
  await camera.prepare()
  const reading = camera.scan()
  see(seen)
  expect(await reading).toBe(code)
})

it('never answers a request that is pending at a release, or made after it', async () => {
  const answered = vi.fn()
  await camera.prepare()
  camera.scan().then(answered, answered)
  camera.release()
  camera.scan().then(answered, answered)
  fake.listeners.scanError!({ message: 'Closed' })
  // The new opening starts without a request, so A cannot reach the two older ones.
  await camera.prepare()
  see('A')
  await settle()
  expect(answered).not.toHaveBeenCalled()
  expect(fake.running).toBe('BACK')
})

// Holds one step of prepare open while the release comes. At the permission, the later start finds
// that its opening is no longer current and does nothing. At the start, the stop waits in line
// until the camera runs, then turns it off.
it.each(['permission', 'starting'])('stays off after a release while it waits for "%s"', async step => {
  let goOn = () => {}
  Object.assign(fake, { [step]: new Promise(resolve => (goOn = () => resolve('granted'))) })
  const preparing = camera.prepare()
  await settle()
  camera.release()
  await settle()
  goOn()
  await preparing
  await settle()
  expect(fake.running).toBeUndefined()
})

it('has a light only at the back, and keeps its camera when a switch fails', async () => {
  await camera.prepare()
  expect((await camera.status()).canEnableLight).toBe(true)
  await camera.useCamera('front')
  // Without the back lens the switch throws, and the scanner has to bring the front one back
  // before it passes the error on.
  fake.lenses = ['FRONT']
  await expect(camera.useCamera('back')).rejects.toThrow()
  expect(fake.running).toBe('FRONT')
  expect((await camera.status()).canEnableLight).toBe(false)
})
