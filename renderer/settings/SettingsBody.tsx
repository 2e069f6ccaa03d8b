/*
 * Renders the inside of the settings: navigation, header, and either one section or the search
 * results. The query comes from the parent, and its deferred, trimmed copy decides which of the
 * two is shown, while the chosen section is state here. Requests from outside, clicks in the
 * navigation and clicks in the results all end in the same state changes: clear the query where
 * needed, select a section, then scroll. Nothing below the banner renders until the width has been
 * measured, since the width picks between the side navigation and the tabs.
 */
import Box from '@mui/material/Box'
import {
  type ReactNode,
  useCallback,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { invariant } from '../../shared/invariant.ts'
import { countOf } from '../../shared/text.ts'
import { UpdateBanner } from '../components/updates/UpdateBanner.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../main_window/kit/useDeepEqualMemo.ts'
import type { SettingsRequest } from '../main_window/kit/useSettingsDialog.ts'
import { changedConfigKeys, useSettingsDefaults } from './engine/defaults.tsx'
import {
  isSetting,
  type SettingsSchema,
  sectionIdOfSetting,
  subgroupAnchorId,
  visibleSubgroups,
} from './engine/nodes.ts'
import { type SearchResultGroup, searchSettings, searchWords } from './engine/search.ts'
import { useActiveSubgroup } from './engine/useActiveSubgroup.ts'
import { useSettingDeepLink } from './engine/useSettingDeepLink.ts'
import { SettingsSectionTabs } from './navigation/SettingsSectionTabs.tsx'
import { SettingsSideNav } from './navigation/SettingsSideNav.tsx'
import { SectionView } from './SettingsBlocks.tsx'
import { ResetSectionButton, SettingsHeader } from './SettingsHeader.tsx'
import { SettingsSearchResults } from './SettingsSearchResults.tsx'
import { buildSettingsSchema } from './schema/schema.ts'

interface SettingsBodyProps {
  query: string
  onQueryChange: (query: string) => void
  request: SettingsRequest
  searchField: ReactNode
  onClose: () => void
}

/**
 * The bound itself counts as wide: 760 gives the side navigation, 759 the tabs.
 */
const SIDE_NAV_MIN_WIDTH_PX = 760
const FALLBACK_SECTION_ID = 'general'
const DEBUG_WARNING = 'These settings are not guaranteed to work. Use at your own risk.'

export function SettingsBody({
  query,
  onQueryChange,
  request,
  searchField,
  onClose,
}: SettingsBodyProps) {
  const { config } = useConfig()
  const settingsDefaults = useSettingsDefaults()
  const sections = useShownSections()
  const [layout, measureRef] = useLayoutForWidth()
  // Kept in state and not in a ref object, so that the hooks and effects that take it run again
  // once the element exists.
  const [content, setContent] = useState<HTMLElement | null>(null)
  const [selectedId, setSelectedId] = useState<string>()
  const [pendingAnchor, setPendingAnchor] = useState<string>()

  // The content renders in the background, so that typing never waits for it.
  const searched = useDeferredValue(query.trim())
  // Follows the deferred query, so for a moment after a keystroke or a clear it can still describe
  // the previous one. Code that needs the section in the DOM has to wait for this flag, not for
  // onQueryChange.
  const isSearching = searched !== ''
  const words = useMemo(() => searchWords(searched), [searched])
  const groups = useMemo(
    () => (searched ? searchSettings(sections, searched, config) : []),
    [sections, searched, config],
  )

  const findSection = (sectionId?: string) => sections.find(({ id }) => id === sectionId)
  // The selected id may be unknown, or may name the debug section after that was hidden again.
  // Both cases fall back to the general section, then to the first one.
  const section = findSection(selectedId) ?? findSection(FALLBACK_SECTION_ID) ?? sections[0]
  invariant(section, 'The settings have no section')
  // Ids of the sections in which at least one key differs from its default, for the marks in the
  // navigation.
  const changedIds = useMemo(() => {
    const changed = sections.filter(
      ({ settings }) => changedConfigKeys(settings, config, settingsDefaults).length > 0,
    )
    return new Set(changed.map(({ id }) => id))
  }, [sections, config, settingsDefaults])

  const subgroups = visibleSubgroups(section, config)
  // The map builds a new array on each render, so it goes through a deep comparison before it
  // reaches the hook below.
  const anchors = useDeepEqualMemo(subgroups.map(({ id }) => subgroupAnchorId(section.id, id)))
  const { activeIndex, pin } = useActiveSubgroup(
    content,
    anchors,
    layout === 'wide' && !isSearching,
  )
  // The rows are in the DOM only with a known layout and no search, so the deep link is enabled
  // under the same conditions as SectionView below.
  const revealSetting = useSettingDeepLink(content, sections, layout !== undefined && !isSearching)

  // An effect event reads the current sections and content without making them dependencies. A
  // change in either would otherwise apply an old request again and throw the user back to its
  // section.
  const applyRequest = useEffectEvent(() => {
    setSelectedId(request.section ?? sectionIdOfSetting(sections, request.setting))
    revealSetting(request.setting)
    // A search would hide the requested row. A request that names only a section leaves the query
    // as it is.
    if (request.setting !== undefined) onQueryChange('')
    content?.scrollTo({ top: 0 })
  })
  // The id alone triggers this, so asking twice for the same setting works as long as the second
  // request has a new id.
  useLayoutEffect(() => applyRequest(), [request.id])

  // New results start at the top. Ending a search doesn't scroll here, which leaves the position
  // to the code that ended it.
  useLayoutEffect(() => {
    if (searched) content?.scrollTo({ top: 0 })
  }, [searched, content])

  // After a click in the search results the heading doesn't exist yet, so the anchor waits until
  // the search has ended and the section is rendered. It is cleared afterwards, or a second click
  // on the same subgroup would set an equal value and not run the effect.
  useEffect(() => {
    if (!pendingAnchor || isSearching) return
    pin(pendingAnchor)
    document.getElementById(pendingAnchor)?.scrollIntoView({ block: 'start', behavior: 'smooth' })
    setPendingAnchor(undefined)
  }, [pendingAnchor, isSearching, pin])

  // Clears the query first, because a section picked during a search would otherwise stay behind
  // the results.
  const selectSection = useCallback(
    (sectionId: string) => {
      onQueryChange('')
      setSelectedId(sectionId)
      content?.scrollTo({ top: 0 })
    },
    [onQueryChange, content],
  )
  const selectSubgroup = useCallback(
    (sectionId: string, subgroupId: string) => {
      onQueryChange('')
      setSelectedId(sectionId)
      setPendingAnchor(subgroupAnchorId(sectionId, subgroupId))
    },
    [onQueryChange],
  )
  // Shared by the side navigation and the tabs. During a search no section is marked as selected.
  const navigation = {
    sections,
    selectedId: isSearching ? undefined : section.id,
    changedIds,
    onSelectSection: selectSection,
  }

  return (
    <Box ref={measureRef} sx={{ display: 'flex', flex: 1, minWidth: 0 }}>
      {layout === 'wide' && (
        <SettingsSideNav
          {...navigation}
          activeSubgroupId={subgroups[activeIndex]?.id}
          searchField={searchField}
          onSelectSubgroup={selectSubgroup}
        />
      )}
      <Box sx={{ display: 'flex', flexDirection: 'column', flex: 1, minWidth: 0 }}>
        {isSearching ? (
          <SettingsHeader
            title="Search results"
            subtitle={describeMatches(groups, searched)}
            onClose={onClose}
          />
        ) : (
          <SettingsHeader
            title={section.title}
            subtitle={section.description}
            warning={section.type === 'debug' ? DEBUG_WARNING : undefined}
            actions={<ResetSectionButton key={section.id} section={section} />}
            onClose={onClose}
          />
        )}
        <Box
          ref={setContent}
          sx={{ flex: 1, overflowY: 'auto', px: { xs: 2, sm: 3 }, pt: 2, pb: 3 }}
        >
          {layout === 'narrow' && (
            <>
              <Box sx={{ mb: 2 }}>{searchField}</Box>
              <SettingsSectionTabs {...navigation} />
            </>
          )}
          <Box sx={{ maxWidth: 1200, mx: 'auto' }}>
            <UpdateBanner disableGutters />
            {layout && !isSearching && <SectionView key={section.id} section={section} />}
            {layout && isSearching && (
              <SettingsSearchResults
                query={searched}
                words={words}
                groups={groups}
                onSelectSection={selectSection}
                onSelectSubgroup={selectSubgroup}
              />
            )}
          </Box>
        </Box>
      </Box>
    </Box>
  )
}

/** The sections, with the debug section only while a key combination or the environment shows it. */
function useShownSections(): SettingsSchema {
  // Built once per mount, which keeps the schema's identity stable for the memos that depend on
  // the sections.
  const [schema] = useState(() => buildSettingsSchema(window.f1rv.platform))
  // The environment gives just the starting value. A later change of the config doesn't touch it,
  // but the key combination still toggles it.
  const [showsDebug, setShowsDebug] = useState(useConfig().config.environment === 'development')
  useHotkeys(['alt+meta+shift+d', 'alt+ctrl+shift+d'], () => setShowsDebug((shows) => !shows), {
    enableOnFormTags: true,
    // In a text field the combination could be meant as input, so it is ignored there. Checkboxes
    // are inputs too, and keep it.
    ignoreEventWhen: ({ target }) =>
      target instanceof HTMLInputElement && target.type !== 'checkbox',
  })
  return useMemo(
    () => schema.filter(({ type }) => showsDebug || type !== 'debug'),
    [schema, showsDebug],
  )
}

/** The layout is `undefined` until the element that gets the ref has a width. */
function useLayoutForWidth() {
  const [layout, setLayout] = useState<'wide' | 'narrow'>()
  // The callback has no dependencies, so React attaches it once and runs the returned cleanup when
  // the element goes away.
  const ref = useCallback((element: HTMLElement) => {
    function measure(): void {
      const width = element.offsetWidth
      // A width of 0 means that the element isn't laid out, so the last known layout stays.
      if (width > 0) setLayout(width >= SIDE_NAV_MIN_WIDTH_PX ? 'wide' : 'narrow')
    }
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    measure()
    return () => observer.disconnect()
  }, [])
  return [layout, ref] as const
}

/**
 * Counts settings and leaves out custom rows. One match for mph reads “1 setting matches “mph””,
 * and no match gives no subtitle at all.
 */
function describeMatches(groups: readonly SearchResultGroup[], query: string): string | undefined {
  const count = groups.flatMap(({ settings }) => settings.filter(isSetting)).length
  if (count === 0) return undefined
  return `${countOf(count, 'setting matches', 'settings match')} “${query}”`
}
