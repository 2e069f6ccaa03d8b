export const JSON_SCHEMA_DRAFT_07 = 'http://json-schema.org/draft-07/schema#'

/** A schema's root comment is for readers of the code, and isn't written to the user's folder. */
export function stripRootSchemaComment<Schema extends { readonly $comment?: string }>({
  $comment: _comment,
  ...schema
}: Schema) {
  return schema
}
