/**
 * Replaces the digits of Arabic and Persian keyboards, which the server can't read:
 * `withLatinDigits('٤٢')` returns "42".
 */
export const withLatinDigits = (text: string): string =>
  // The last four bits of their character code are the digit.
  text.replace(/[٠-٩۰-۹]/g, (digit) => String(digit.charCodeAt(0) & 15));
