/** What tells which program opens a file. The end of a date, as in "Réunion du 12.05", doesn't. */
const ending = /\.(?=\w*[a-z])\w{2,5}$/i

export const hasEnding = (name: string) => ending.test(name)

/** A file's new name. People leave the ending out, and then nothing opens what others download. */
export const keepEnding = (name: string, former: string) =>
  name.trim() && !hasEnding(name) ? name.trimEnd() + (ending.exec(former)?.[0] ?? '') : name
