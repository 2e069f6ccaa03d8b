/*
 * Loads the events of a season, repeats the request at an interval, and shows them filtered by a
 * search text. Each new answer leads to a new search index, and the index and the text together
 * give the matching events and the suggestions of the search box. The query and the previewed
 * document are held here, above the groups, so they outlast a refresh. Errors, the first load and
 * an empty season are dealt with before the list is drawn.
 */
import SearchOff from '@mui/icons-material/SearchOff'
import Alert from '@mui/material/Alert'
import Autocomplete from '@mui/material/Autocomplete'
import List, { type ListProps } from '@mui/material/List'
import TextField from '@mui/material/TextField'
import { useMemo, useState } from 'react'
import useSWR from 'swr'
import { errorMessage } from '../../../shared/errors.ts'
import type { FIADocument } from '../../../shared/maker/fiaDocuments.ts'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { LoadingIndicator } from '../../main_window/kit/LoadingIndicator.tsx'
import { pollEvery } from '../../main_window/kit/polling.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import {
  buildFIADocumentIndex,
  type FIADocumentIndex,
  filterFIADocuments,
  suggestQueries,
} from './documentSearch.ts'
import { fetchFIADocuments } from './documents.ts'
import { FIADocumentEventGroup } from './FIADocumentEventGroup.tsx'
import { FIADocumentPreviewDialog } from './FIADocumentPreviewDialog.tsx'

interface FIADocumentListProps extends ListProps<'div'> {
  season?: string
  series?: string
}

const REFRESH_MS = 30_000
const NOTHING_FOUND = <SearchOff color="disabled" fontSize="large" />

/** The official documents of a season, by event, with a search box and a preview. */
export function FIADocumentList({
  season = '2026',
  series = 'f1',
  ...listProps
}: FIADocumentListProps) {
  // Part of the request's key below, so a changed endpoint loads the documents again from there.
  const baseUrl = useConfig().config.f1rvAPIEndpoint
  const { data: events, error } = useSWR(
    { season, series, baseUrl },
    fetchFIADocuments,
    pollEvery(REFRESH_MS),
  )
  const [query, setQuery] = useState('')
  // Holds the document itself and not its place in the list, so a refresh or another filter can't
  // swap it for a different one.
  const [previewed, setPreviewed] = useState<FIADocument>()
  // Depends on the events alone, so typing searches the index without building it again.
  const index = useMemo(() => buildFIADocumentIndex(events ?? []), [events])
  const matches = useMemo(
    () => filterFIADocuments(events ?? [], index, query),
    [events, index, query],
  )

  // Stands first in the fragments of both the error and the list. React therefore keeps the same
  // dialog when a refresh fails, and the PDF isn't downloaded again.
  const preview = previewed && (
    <FIADocumentPreviewDialog document={previewed} onClose={() => setPreviewed(undefined)} />
  )

  // Comes before the look at `events`, which may still hold an earlier answer: after a failed
  // refresh the error replaces the list.
  if (error) {
    return (
      <>
        {preview}
        <Alert severity="error" sx={{ m: 2 }}>
          An error occured: {errorMessage(error)}
        </Alert>
      </>
    )
  }
  // Undefined until the first answer arrives, unlike an empty array, which means that the season
  // has no documents.
  if (!events) {
    return (
      <List component="div" {...listProps}>
        <LoadingIndicator sx={{ minHeight: 600, width: '100%' }} />
      </List>
    )
  }
  if (events.length === 0) return <EmptyState icon={NOTHING_FOUND} title="No documents found" />

  return (
    <>
      {preview}
      <FIADocumentSearchBox index={index} query={query} onChange={setQuery} />
      <List component="div" {...listProps}>
        {matches.length === 0 && (
          <EmptyState icon={NOTHING_FOUND} title="No matching documents found" />
        )}
        {matches.map((event, position) => (
          <FIADocumentEventGroup
            // biome-ignore lint/suspicious/noArrayIndexKey: a position stays open while the filter changes
            key={position}
            event={event}
            isOpenAtFirst={position === 0}
            onPreview={setPreviewed}
          />
        ))}
      </List>
    </>
  )
}

interface SearchBoxProps {
  index: FIADocumentIndex
  query: string
  onChange: (query: string) => void
}

function FIADocumentSearchBox({ index, query, onChange }: SearchBoxProps) {
  // Suggestions come from the same index as the matches, so they consist of words that occur in
  // titles or event names.
  const suggestions = useMemo(() => suggestQueries(index, query), [index, query])
  return (
    <Autocomplete
      freeSolo
      options={suggestions}
      // The suggestions correct misspellings, so they needn't contain what was typed.
      filterOptions={(options) => options}
      inputValue={query}
      onInputChange={(_event, text) => onChange(text)}
      sx={{ m: 2 }}
      renderInput={(field) => (
        <TextField
          {...field}
          label="Filter documents"
          placeholder="Filter documents from this season by title or event name"
        />
      )}
    />
  )
}
