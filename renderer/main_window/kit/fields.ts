import { createContext, type KeyboardEvent, useContext } from 'react'

/** The id of an element that names the fields below it, such as the title of a setting's row. */
export const FieldLabelContext = createContext<string | undefined>(undefined)

/** Spread the result on the element that takes the focus. */
export function useFieldLabel() {
  return { 'aria-labelledby': useContext(FieldLabelContext) }
}

/** A key handler for fields that write their value when they lose the focus. */
export function leaveOnEnter(event: KeyboardEvent<HTMLElement>): void {
  if (event.key === 'Enter') event.currentTarget.blur()
}

/** For the same fields: Escape closes their dialog and so takes the focus, which mustn't write half a text. */
export function dropOnEscape(dropEdit: () => void) {
  return (event: KeyboardEvent<HTMLElement>): void => {
    if (event.key === 'Escape') dropEdit()
  }
}
