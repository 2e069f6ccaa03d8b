/*
 * Puts a screen into the common frame: navigation bar, sidebar, sign-in reminder, the content
 * itself and the disclaimer below it. The `hide…` props each leave out one part. Props that the
 * frame doesn't use itself go to the outer box.
 */
import Box, { type BoxProps } from '@mui/material/Box'
import Container, { type ContainerProps } from '@mui/material/Container'
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import { Disclaimer } from '../../components/community/Disclaimer.tsx'
import { displayHeading } from '../kit/theme.ts'
import { Navbar } from './Navbar.tsx'
import { SIDEBAR_WIDTH_PX, Sidebar } from './Sidebar.tsx'
import { TokenExpiredDialog } from './TokenExpiredDialog.tsx'

/**
 * The box's own `title` is a plain string attribute, so it is omitted to make room for a title
 * that can be any node.
 */
export interface PageLayoutProps extends Omit<BoxProps, 'title'> {
  title?: ReactNode
  hideSidebar?: boolean
  hideNavbar?: boolean
  hideTitle?: boolean
  hideTokenExpiredDialog?: boolean
  hideBackground?: boolean
  /** Centres title and content, and limits their width. */
  container?: boolean
  /**
   * Has no effect without `container`.
   */
  containerProps?: ContainerProps
}

/** How much darker than the theme's background a page is. */
export const PAGE_TINT = 0.065

/**
 * At least as high as the window, so the growing main part pushes the disclaimer to the bottom of
 * a short page.
 */
const Page = styled(Box)({ display: 'flex', flexDirection: 'column', minHeight: '100vh' })

/** The frame of nearly every screen. */
export function PageLayout({
  title,
  hideSidebar,
  hideNavbar,
  hideTitle,
  hideTokenExpiredDialog,
  hideBackground,
  container,
  containerProps,
  children,
  style,
  ...pageProps
}: PageLayoutProps) {
  const content = (
    <>
      {title && !hideTitle && (
        <Typography variant="h2" component="h1" noWrap sx={{ ...displayHeading, m: 2 }}>
          {title}
        </Typography>
      )}
      {children}
    </>
  )

  // The left margin keeps the sidebar's place free and goes when the sidebar is hidden. The
  // caller's `style` is spread last and can replace margin and background.
  return (
    <Page
      style={{
        marginLeft: hideSidebar ? undefined : SIDEBAR_WIDTH_PX,
        backgroundColor: hideBackground ? undefined : `rgba(0, 0, 0, ${PAGE_TINT})`,
        ...style,
      }}
      {...pageProps}
    >
      {!hideNavbar && <Navbar />}
      {!hideSidebar && <Sidebar hideNavbar={hideNavbar} />}
      {!hideTokenExpiredDialog && <TokenExpiredDialog />}
      <Box component="main" sx={{ flexGrow: 1 }}>
        {container ? <Container {...containerProps}>{content}</Container> : content}
      </Box>
      <Disclaimer />
    </Page>
  )
}
