/** Arabic and Persian keyboards type "٤٢" and "۴۲", which is no number to the server. */
export const withLatinDigits = (text: string): string =>
  // Their last four bits are the digit.
  text.replace(/[٠-٩۰-۹]/g, (digit) => String(digit.charCodeAt(0) & 15));
