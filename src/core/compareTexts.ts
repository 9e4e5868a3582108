/** The order in which people look for texts, in the browser as on the server: "n° 2", "n° 10", "Été", "étude". */
export const compareTexts = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' }).compare
