import { HttpContext, HttpContextToken } from '@angular/common/http';

/** On whose behalf the school server is asked. */
export interface Sender {
  /** The school's client identity. */
  identity: string;
  token: string | null;
}

export const SENDER = new HttpContextToken<Sender | null>(() => null);

/** Sends a request for an account that is not, or no longer, the one in use. */
export const sentBy = (sender: Sender): HttpContext => new HttpContext().set(SENDER, sender);
