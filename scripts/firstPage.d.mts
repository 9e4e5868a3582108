/**
 * Types the modules behind each first file, and the size limits in kB.
 */
export const firstFiles: Record<
  'start' | 'signIn' | 'article' | 'parts' | 'feed' | 'afterwards' | 'alerts' | 'areas',
  string[]
>
export const budgets: { name: string; limit: number; files: string[] }[]
