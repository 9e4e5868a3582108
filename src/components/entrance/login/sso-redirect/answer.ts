import type { Params } from '@/core/router/router'

/** The identity provider answers with a token after the "#", or with a code on either side of it. */
export function readProviderAnswer(params: Params) {
  // A "+" belongs to the token: it stands for no blank here.
  const fragment = new URLSearchParams(String(params['#'] ?? '').replaceAll('+', '%2B'))
  return {
    token: fragment.get('access_token') || fragment.get('id_token'),
    code: params.code || fragment.get('code'),
  }
}
