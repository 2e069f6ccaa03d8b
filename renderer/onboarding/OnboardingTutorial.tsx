/*
 * Leads through the tutorial steps one at a time, by button or by key. `openStep` is the only
 * state: going forward or back changes it, the stepper unfolds the matching step, and `showStep`
 * then moves focus and scroll position there. Finishing or skipping stores completion in the
 * config, which also makes later visits redirect at once.
 */
import ArrowForward from '@mui/icons-material/ArrowForward'
import School from '@mui/icons-material/SchoolTwoTone'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import Step from '@mui/material/Step'
import StepContent from '@mui/material/StepContent'
import StepLabel from '@mui/material/StepLabel'
import Stepper from '@mui/material/Stepper'
import Typography from '@mui/material/Typography'
import { useState } from 'react'
import { Navigate, useNavigate } from 'react-router'
import { trackEvent } from '../main_window/kit/analytics.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { usePageKeys } from '../main_window/kit/usePageKeys.ts'
import { OnboardingPage } from './OnboardingPage.tsx'
import { TUTORIAL_STEPS } from './tutorialSteps.tsx'

/**
 * Steps are counted from 0, so with six steps this is 5.
 */
const LAST_STEP = TUTORIAL_STEPS.length - 1

/** The first step shares the window with the heading, and its button must still be in sight. */
const FIRST_PICTURE_HEIGHT = 'clamp(160px, 100vh - 360px, 48vh)'

export function OnboardingTutorial() {
  const { config, updateConfig } = useConfig()
  const navigate = useNavigate()
  const [openStep, setOpenStep] = useState(0)
  // Worked out on each render, so it follows the config: once `skip` has marked the pre-check as
  // completed, it becomes '/home'.
  const nextPage = config.onboardingPrecheckCompleted ? '/home' : '/onboarding/pre-check'

  function goForward(): void {
    const complete = openStep === LAST_STEP
    // Events count steps from 1. Leaving the first step reports step 1 with `complete` false, and
    // finishing the last of six reports step 6 with `complete` true.
    trackEvent('onboarding', { stage: 'tutorial', complete, step: openStep + 1 })
    if (complete) {
      void updateConfig({ onboardingTutorialCompleted: true })
      void navigate(nextPage, { replace: true })
    } else {
      setOpenStep(openStep + 1)
    }
  }

  function goBack(): void {
    // On the first step the index stays at 0, since the left arrow key still works where the
    // "Back" button is disabled.
    setOpenStep(Math.max(openStep - 1, 0))
  }

  // There is no `navigate` here, because `nextPage` in this render may still be the pre-check.
  // Setting both flags in one update lets the next render redirect straight to '/home'.
  function skip(): void {
    trackEvent('onboarding', { stage: 'tutorial', complete: true, skip: true })
    void updateConfig({ onboardingTutorialCompleted: true, onboardingPrecheckCompleted: true })
  }

  // The arrow keys call the same functions as the buttons, so a step taken by key is counted like
  // a click.
  usePageKeys('right', goForward)
  usePageKeys('left', goBack)
  usePageKeys('shift+s', skip)

  if (config.onboardingTutorialCompleted) return <Navigate to={nextPage} replace />

  // `unmountOnExit: false` keeps folded steps and their pictures in the page, and `onEntered`
  // calls `showStep` only after a step has finished unfolding, when its height is final.
  return (
    <OnboardingPage
      isWide
      Icon={School}
      heading="Understanding Ravelton"
      subheading="A quick tutorial to get you up to speed"
    >
      <Stepper orientation="vertical" activeStep={openStep} sx={{ width: '100%' }}>
        {TUTORIAL_STEPS.map(({ title, text, Caveat, picture, alt }, index) => (
          <Step key={title}>
            <StepLabel>
              <Typography sx={{ fontSize: 18, fontWeight: 700 }}>{title}</Typography>
            </StepLabel>
            <StepContent slotProps={{ transition: { unmountOnExit: false, onEntered: showStep } }}>
              <Typography>{text}</Typography>
              {Caveat && <Caveat />}
              <Box
                component="img"
                src={picture}
                alt={alt}
                sx={{
                  display: 'block',
                  maxWidth: '100%',
                  maxHeight: index === 0 ? FIRST_PICTURE_HEIGHT : '48vh',
                  mx: 'auto',
                  my: 2,
                  borderRadius: 2,
                }}
              />
              <Stack direction="row" spacing={2}>
                <Button disabled={index === 0} onClick={goBack}>
                  Back
                </Button>
                <Button variant="contained" endIcon={<ArrowForward />} onClick={goForward}>
                  {index === LAST_STEP ? 'Finish tutorial' : 'Continue'}
                </Button>
              </Stack>
            </StepContent>
          </Step>
        ))}
      </Stepper>
    </OnboardingPage>
  )
}

/** The button that had the focus has folded away, and in a small window the step lies below the edge. */
function showStep(content: HTMLElement): void {
  // "Continue" is the last button in its row, so the next step is one key press away.
  // `preventScroll` stops the browser from jumping there and leaves the movement to the smooth
  // scroll below.
  content.querySelector<HTMLElement>('button:last-child')?.focus({ preventScroll: true })
  // Scrolls the whole step rather than just its content, so that the title comes into view too.
  content.closest('.MuiStep-root')?.scrollIntoView({ behavior: 'smooth', block: 'center' })
}
