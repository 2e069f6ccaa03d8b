/*
 * Shows the configured audio languages as a wrapping row of numbered chips and stores the new
 * order after a drag. The order lives in the configuration: `SortableList` hands over the
 * rearranged array, `updateConfig` writes it, and the chips take their numbers from their places
 * in it.
 */
import Avatar from '@mui/material/Avatar'
import Box from '@mui/material/Box'
import Chip from '@mui/material/Chip'
import type { AudioLanguage } from '../../../shared/config/enumerations.ts'
import { audioLanguageLabels } from '../../../shared/players/audioLanguages.ts'
import { useFieldLabel } from '../../main_window/kit/fields.ts'
import { SortableList, useSortableItem } from '../../main_window/kit/SortableList.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

export function AudioLanguageOrder() {
  const { config, updateConfig } = useConfig()
  return (
    <Box role="group" {...useFieldLabel()} sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
      <SortableList
        flow="wrap"
        items={config.audioTrackLanguagePriority}
        getId={(language) => language}
        onReorder={(audioTrackLanguagePriority) => updateConfig({ audioTrackLanguagePriority })}
      >
        {(language, index) => <AudioLanguageChip language={language} priority={index + 1} />}
      </SortableList>
    </Box>
  )
}

/**
 * With `touchAction: 'none'` the browser doesn't take a finger's drag on a chip for scrolling.
 */
const CHIP_STYLE = {
  cursor: 'grab',
  touchAction: 'none',
  '& .MuiChip-avatar': { bgcolor: 'primary.main', color: 'primary.contrastText', fontWeight: 600 },
}

function AudioLanguageChip({ language, priority }: { language: AudioLanguage; priority: number }) {
  // The id must equal what `getId` returns for this item, here the language itself, so a language
  // may occur once in the list.
  const { itemProps, handleProps } = useSortableItem(language)
  return (
    <Chip
      {...itemProps}
      {...handleProps}
      clickable
      sx={CHIP_STYLE}
      avatar={<Avatar>{priority}</Avatar>}
      label={audioLanguageLabels[language] ?? language}
    />
  )
}
