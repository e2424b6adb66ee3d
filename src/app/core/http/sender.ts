import { HttpContext, HttpContextToken } from '@angular/common/http';

/** The account for which a request is sent. */
export interface Sender {
  /** The school's client identity. */
  identity: string;
  /** Null to send the request without a token. */
  token: string | null;
}

export const SENDER = new HttpContextToken<Sender | null>(() => null);

/** Sends a request for another account: `http.delete(url, { context: sentBy({ identity, token }) })`. */
export const sentBy = (sender: Sender): HttpContext => new HttpContext().set(SENDER, sender);
