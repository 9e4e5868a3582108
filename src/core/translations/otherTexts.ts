/** All texts that the first page can't ask for: see scripts/texts.ts. */
export const otherTexts = import.meta.glob<{ default: Record<string, string> }>('/src/translations/*/catalogue.json', {
  query: '?others',
})
