/*
 * Offers one field for searches, pasted links and typed commands. Each change goes to the field's
 * state and to `useTypedCommands`, which acts only on an exact match. Submitting hands the text to
 * `interpretSearch`, and the intent it returns decides between a route, a streaming link, a new
 * window, a short link and an error notice. While a streaming link is being opened, a spinner
 * takes the place of the search icon.
 */
import KeyboardReturn from '@mui/icons-material/KeyboardReturn'
import Search from '@mui/icons-material/Search'
import CircularProgress from '@mui/material/CircularProgress'
import IconButton from '@mui/material/IconButton'
import InputBase from '@mui/material/InputBase'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { type SyntheticEvent, useEffect, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { MIN_SEARCH_LENGTH } from '../../../shared/f1tv/catalogueRequests.ts'
import { useNotifications } from '../kit/notifications.tsx'
import { openInNewWindow } from '../kit/openInNewWindow.ts'
import { useConfig } from '../kit/useConfig.tsx'
import { interpretSearch } from './interpretSearch.ts'
import { openShortLink } from './openShortLink.ts'
import { useStreamingLinks } from './useStreamingLinks.ts'

/**
 * The outline goes around the whole rounded form when the input inside it has the focus.
 */
const Form = styled('form')(({ theme: { palette, spacing } }) => ({
  display: 'flex',
  alignItems: 'center',
  gap: spacing(1),
  minWidth: 240,
  height: 40,
  padding: spacing(0, 0.5, 0, 1.5),
  borderRadius: 20,
  backgroundColor: `rgba(0, 0, 0, ${palette.mode === 'dark' ? 0.4 : 0.1})`,
  '&:has(input:focus)': { outline: `2px solid ${palette.primary.main}` },
}))

export function SearchBox() {
  const navigate = useNavigate()
  const { enqueue } = useNotifications()
  const runCommand = useTypedCommands()
  const [parameters] = useSearchParams()
  const query = parameters.get('q') ?? ''
  const [text, setText] = useState(query)
  // The field is a draft of its own, and typing doesn't touch the address. When `q` changes there,
  // for example on going back, the draft is replaced by it, or emptied if `q` is gone.
  useEffect(() => setText(query), [query])
  const { isWaiting, openVideo, openPage, openWebsiteVideo } = useStreamingLinks(() => setText(''))

  async function submit(event: SyntheticEvent): Promise<unknown> {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault()
    const intent = interpretSearch(text)
    switch (intent.type) {
      case 'home':
        return navigate('/home')
      case 'search': {
        // Works on a copy, so the other parameters survive: `q=spa&year=1998` with the text
        // `monza` becomes `q=monza&year=1998`.
        const search = new URLSearchParams(parameters)
        search.set('q', text)
        return navigate(`/search?${search}`)
      }
      case 'video':
        return openVideo(intent.contentId)
      case 'page':
        return openPage(intent.pageId)
      case 'websiteVideo':
        return openWebsiteVideo(intent.videoId)
      case 'window':
        return openInNewWindow(intent.route)
      case 'shortLink':
        // A failure is only logged and shows no notice.
        return openShortLink(intent.address).catch((error) =>
          console.warn("[search] couldn't follow the short link:", error),
        )
      case 'refusal':
        return enqueue(intent.message, { variant: 'error' })
    }
  }

  return (
    <Form role="search" onSubmit={submit}>
      {isWaiting ? (
        <CircularProgress
          size={20}
          color="secondary"
          aria-label="Opening link"
          sx={{ flex: 'none' }}
        />
      ) : (
        <Search fontSize="small" color="action" />
      )}
      <InputBase
        fullWidth
        placeholder="Search or open link..."
        value={text}
        onChange={({ target: { value } }) => {
          setText(value)
          // Gets the value from the event, because `text` holds the previous one until the next
          // render.
          void runCommand(value)
        }}
      />
      {text.length >= MIN_SEARCH_LENGTH && (
        <Tooltip title="Search (or press Enter)">
          <IconButton type="submit" size="small">
            <KeyboardReturn fontSize="small" />
          </IconButton>
        </Tooltip>
      )}
    </Form>
  )
}

/** Texts that act as soon as they are typed, for support staff to dictate. */
function useTypedCommands() {
  const navigate = useNavigate()
  const { enqueue } = useNotifications()
  const { updateConfig } = useConfig()

  // Runs on every change, so the comparison is exact: `/ts` acts as soon as its last letter is
  // typed, while `/ts ` does nothing.
  return async (text: string): Promise<void> => {
    if (text === '/ts') {
      await navigate('/troubleshooting/discord')
    } else if (text === '/clear-storage') {
      enqueue('Clearing storage...', { variant: 'success' })
      // The reload has to wait for this, or the page could start again with the old storage.
      await window.f1rv.utils.clearStorage()
      window.location.reload()
    } else if (text === '/zaviriz') {
      // The notice follows only once the config is stored; if that fails, it doesn't appear.
      await updateConfig({ environment: 'development', devMode: true })
      enqueue('Developer mode enabled', { variant: 'success' })
    }
  }
}
