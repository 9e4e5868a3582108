export const firstFiles: Record<'start' | 'signIn' | 'article' | 'parts' | 'feed' | 'alerts' | 'areas', string[]>
export const budgets: { name: string; limit: number; files: string[] }[]
