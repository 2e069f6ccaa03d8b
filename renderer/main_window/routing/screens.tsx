import { type ComponentType, useEffect, useRef } from 'react'
import { Navigate, type Params, useParams } from 'react-router'
import { type EmbedSite, getEmbedRoute } from '../../../shared/embeds.ts'
import { codeGroup } from '../kit/codeGroup.tsx'
import { EmptyState } from '../kit/EmptyState.tsx'
import { LoadingIndicator } from '../kit/LoadingIndicator.tsx'
import { openInNewWindow } from '../kit/openInNewWindow.ts'

/** What a route shows. One whose code comes on demand can be asked to load it ahead. */
export type Screen = ComponentType & {
  readonly load?: () => Promise<void>
  /** Settles once the screen's first requests are under way, not when they are answered. */
  readonly preload?: (params: Params) => Promise<void>
}

/** The screens of one family, which load together when the first of their routes opens. */
export function screenGroup<Module>(importModule: () => Promise<Module>) {
  return codeGroup(importModule, {
    loading: <LoadingIndicator />,
    failed: <EmptyState title="This screen couldn't be loaded" />,
  })
}

/**
 * An embed runs another site's script, which must never load beside the bridge. A window that
 * arrives at its route has the main process open the embed's own window, and goes home.
 */
export function handOverEmbed(site: EmbedSite, parameter: string): Screen {
  return function EmbedHandOver() {
    const route = getEmbedRoute({ site, id: useParams()[parameter] ?? '' })
    const hasOpened = useRef(false)
    useEffect(() => {
      if (!hasOpened.current) openInNewWindow(route)
      hasOpened.current = true
    }, [route])
    return <Navigate to="/home" replace />
  }
}

export function redirectTo(path: string): Screen {
  return () => <Navigate to={path} replace />
}
