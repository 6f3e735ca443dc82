/** For reading what the host sends, of which nothing can be taken for granted. */

export const fieldsOf = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value ? (value as Record<string, unknown>) : {}

export const finite = (value: unknown): value is number => Number.isFinite(value)
