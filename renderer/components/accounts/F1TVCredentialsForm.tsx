/*
 * Signs in to F1 TV with an email and a password through the main process. Submitting clears the
 * old error and runs signIn under useBusy, which disables the fields meanwhile. A refused sign-in
 * and a thrown error both end up in the same failure state, shown as an alert above the fields.
 */
import Alert from '@mui/material/Alert'
import Button from '@mui/material/Button'
import Checkbox from '@mui/material/Checkbox'
import FormControlLabel from '@mui/material/FormControlLabel'
import Stack from '@mui/material/Stack'
import TextField from '@mui/material/TextField'
import { type SubmitEvent, useEffect, useRef, useState } from 'react'
import { errorMessage } from '../../../shared/errors.ts'
import { useBusy } from '../../main_window/kit/useBusy.ts'
import { logFailure } from './logFailure.ts'

interface F1TVCredentialsFormProps {
  /**
   * May return a promise. The form waits for it and stays busy until it settles.
   */
  onSignedIn?: () => unknown
  disableGutters?: boolean
}

export function F1TVCredentialsForm({ onSignedIn, disableGutters }: F1TVCredentialsFormProps) {
  const [email, setEmail] = useState('')
  const [password, setPassword] = useState('')
  const [remember, setRemember] = useState(false)
  // False until the main process confirms it. Until then the checkbox isn't drawn, and remember is
  // sent as false.
  const [canRemember, setCanRemember] = useState(false)
  const [failure, setFailure] = useState<string>()
  const [isBusy, run] = useBusy()
  const passwordInput = useRef<HTMLInputElement>(null)

  useEffect(() => {
    window.f1rv.f1tvAuth
      .isRememberMeAvailable()
      .then(setCanRemember, logFailure('could not ask for secure storage'))
  }, [])

  // The fields lose the focus while they are disabled; after a failure the user types again.
  useEffect(() => {
    // Both conditions matter: a disabled input can't take the focus, so the effect has to run
    // again once isBusy is false. It picks the password field, with the email left as typed.
    if (failure && !isBusy) passwordInput.current?.focus()
  }, [failure, isBusy])

  // A refusal arrives as a result with success set to false, not as a rejection. A rejection,
  // including one from onSignedIn, goes to the handler that submit gives to run.
  async function signIn(): Promise<void> {
    const result = await window.f1rv.f1tvAuth.signInWithCredentials(email, password, remember)
    // Uses || and not ??, because the message can be an empty string, which would otherwise leave
    // failure falsy and the alert hidden.
    if (result.success) await onSignedIn?.()
    else setFailure(result.message || 'Unknown error')
  }

  function submit(event: SubmitEvent): void {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault()
    setFailure(undefined)
    void run(signIn, (error) => setFailure(errorMessage(error)))
  }

  return (
    <Stack component="form" onSubmit={submit} sx={{ gap: 1.5, p: disableGutters ? 0 : 2 }}>
      {failure && (
        <Alert severity="error" sx={{ overflowWrap: 'anywhere', maxHeight: 160, mb: 0.5 }}>
          <strong>Error:</strong> {failure}
        </Alert>
      )}
      <TextField
        label="Email"
        type="email"
        autoComplete="username"
        autoFocus
        size="small"
        disabled={isBusy}
        value={email}
        onChange={(event) => setEmail(event.target.value)}
      />
      <TextField
        label="Password"
        type="password"
        autoComplete="current-password"
        size="small"
        disabled={isBusy}
        inputRef={passwordInput}
        value={password}
        onChange={(event) => setPassword(event.target.value)}
      />
      {canRemember && (
        <FormControlLabel
          label="Remember me"
          disabled={isBusy}
          control={
            <Checkbox size="small" checked={remember} onChange={(_event, on) => setRemember(on)} />
          }
          sx={{ my: -1 }}
        />
      )}
      <Button type="submit" variant="contained" color="secondary" loading={isBusy}>
        Sign In
      </Button>
    </Stack>
  )
}
