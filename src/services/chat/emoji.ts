/**
 * As people choose them, also made of several parts. Nobody's name stands beside a reaction, so it may say nothing else:
 * a sentence would pass for one of the platform, or cover the conversation.
 */
export const isEmoji = (text: unknown): text is string =>
  typeof text === 'string' && /^(?![\d#*]+$)[\p{Emoji}\p{Emoji_Component}]{1,15}$/u.test(text)
