import ConstructionTwoTone from '@mui/icons-material/ConstructionTwoTone'
import Button from '@mui/material/Button'
import type { ComponentType } from 'react'
import { Link, Navigate } from 'react-router'
import { codeGroup } from '../kit/codeGroup.tsx'
import { EmptyState } from '../kit/EmptyState.tsx'
import { LoadingIndicator } from '../kit/LoadingIndicator.tsx'

/** What a route shows. One whose code comes on demand can be asked to load it ahead. */
export type Screen = ComponentType & { readonly load?: () => Promise<void> }

/** The screens of one family, which load together when the first of their routes opens. */
export function screenGroup<Module>(importModule: () => Promise<Module>) {
  return codeGroup(importModule, {
    loading: <LoadingIndicator />,
    failed: <EmptyState title="This screen couldn't be loaded" />,
  })
}

export function redirectTo(path: string): Screen {
  return () => <Navigate to={path} replace />
}

/** Holds the route of a screen that Ravelton doesn't have yet. */
export function placeholder(name: string): Screen {
  return () => (
    <EmptyState
      icon={<ConstructionTwoTone color="warning" fontSize="large" />}
      title={name}
      description="This screen isn't part of Ravelton yet."
      action={
        window.history.state?.idx > 0 && (
          <Button component={Link} to="/home" variant="outlined">
            Go to homepage
          </Button>
        )
      }
      containerProps={{ sx: { minHeight: '100%' } }}
    />
  )
}
