import type { Params } from '@/core/router/router'

/** The identity provider answers with a token after the "#", or with a code on either side of it. */
export function readProviderAnswer(params: Params) {
  const fragment = new Map<string, string>()
  for (const piece of String(params['#'] ?? '').split('&')) {
    const end = piece.indexOf('=')
    if (end > 0) fragment.set(piece.slice(0, end), decodeURIComponent(piece.slice(end + 1)))
  }
  return {
    token: fragment.get('access_token') || fragment.get('id_token') || null,
    code: params.code || fragment.get('code') || null,
  }
}
