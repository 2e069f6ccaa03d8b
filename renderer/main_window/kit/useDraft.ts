import { useState } from 'react'

/** A value that the user edits locally. It is replaced by `stored` whenever that changes. */
export function useDraft<Value>(stored: Value): [draft: Value, setDraft: (draft: Value) => void] {
  const [draft, setDraft] = useState(stored)
  const [origin, setOrigin] = useState(stored)
  if (!Object.is(origin, stored)) {
    setOrigin(stored)
    setDraft(stored)
  }
  return [draft, setDraft]
}
