/** What a field says that takes e-mail addresses. */
export const addressHint = 'UI_ONE_E_MAIL_ADDRESS_LINE'
