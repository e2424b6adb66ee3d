const WORD = /[^<>()[\]\\.,;:@"\s]+/.source;
const LOCAL_PART = `${WORD}(\\.${WORD})*|".+"`;
const DOMAIN = /\[\d{1,3}(\.\d{1,3}){3}\]|([a-z\d-]+\.)+[a-z]{2,}/.source;
const EMAIL = new RegExp(`^(${LOCAL_PART})@(${DOMAIN})$`, 'i');

/** Whether the school's server would accept a text as an e-mail address. */
export const isEmail = (text: string): boolean => EMAIL.test(text);
