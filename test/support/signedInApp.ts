import type { Weekend } from '../../weekend/weekend.ts'
import { type App, type AppOptions, startApp } from './app.ts'
import { ONBOARDED } from './onboarded.ts'

interface SignedInAppOptions extends AppOptions {
  readonly weekend: Weekend
  /** "premium" unless given. */
  readonly account?: keyof Weekend['accounts']
}

/** Starts the application past sign-in and onboarding, with the main window at the home screen. */
export async function startSignedInApp({
  account = 'premium',
  ...options
}: SignedInAppOptions): Promise<App> {
  const app = await startApp({ ...options, config: { ...ONBOARDED, ...options.config } })
  try {
    const page = app.mainPage
    await page.getByText('To get started, sign in').waitFor()
    const result = await page.evaluate(
      ({ login, password }) => window.f1rv.f1tvAuth.signInWithCredentials(login, password),
      options.weekend.accounts[account],
    )
    if (!result.success) throw new Error(`Couldn't sign in: ${result.message}`)
    // The sign-in page moves on by itself when it finds an account.
    await page.reload()
    await page.waitForURL(/#\/home$/)
    return app
  } catch (error) {
    await app.stop()
    throw error
  }
}
