import Login from '@mui/icons-material/Login'
import Button from '@mui/material/Button'
import type { PropsWithChildren } from 'react'
import { UpdateBanner } from '../components/updates/UpdateBanner.tsx'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { DebugTreeOnKey } from '../main_window/kit/DebugTreeOnKey.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { onFirstClick } from '../main_window/kit/onFirstClick.ts'
import { PageLoading, RefreshedContent } from '../main_window/kit/pageStates.tsx'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import type { useListing } from './useListing.ts'
import { type PlatformTokenKey, usePlatformAccount } from './usePlatformAccount.ts'

interface VideoIndexPageProps extends PropsWithChildren {
  /** Names the window. */
  readonly title: string
  /** What the page stands or falls with, by name. The first failure is the one shown. */
  readonly listings: Readonly<Record<string, ReturnType<typeof useListing<unknown>>>>
}

/** The frame of a page that lists videos: it shows its children once all their lists are there. */
export function VideoIndexPage({ title, listings, children }: VideoIndexPageProps) {
  useDocumentTitle(`${title} — Ravelton`)
  const all = Object.values(listings)
  const error = all.find((listing) => listing.error)?.error
  return (
    <PageLayout>
      {all.some(({ isLoading }) => isLoading) ? (
        <PageLoading />
      ) : (
        <RefreshedContent error={error}>
          <UpdateBanner />
          {children}
        </RefreshedContent>
      )}
      <DebugTreeOnKey data={listings} />
    </PageLayout>
  )
}

/** Asks the user to sign in to a series' site, and shows its children after that. */
export function SignInGate(
  props: PropsWithChildren<{ tokenKey: PlatformTokenKey; description: string }>,
) {
  const { isLoading, isSignedIn, signIn } = usePlatformAccount(props.tokenKey)
  if (isLoading) return <PageLoading />
  if (isSignedIn) return props.children
  return (
    <EmptyState
      icon={<Login fontSize="large" />}
      title="Sign in to access content"
      description={props.description}
      containerProps={{ sx: { height: '80vh' } }}
      action={
        <Button variant="contained" color="secondary" onClick={onFirstClick(signIn)}>
          Sign in
        </Button>
      }
    />
  )
}
