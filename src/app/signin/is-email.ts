const WORD = /[^<>()[\]\\.,;:@"\s]+/.source;
const LOCAL_PART = `${WORD}(\\.${WORD})*|".+"`;
const DOMAIN = /\[\d{1,3}(\.\d{1,3}){3}\]|([a-z\d-]+\.)+[a-z]{2,}/.source;
const EMAIL = new RegExp(`^(${LOCAL_PART})@(${DOMAIN})$`, 'i');

/** Whether a text has the form of an address that the school server takes. */
export const isEmail = (text: string): boolean => EMAIL.test(text);
