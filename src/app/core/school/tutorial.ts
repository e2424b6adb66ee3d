import { Model } from '../models/model';

/** A page that the school has written. Users can read it without signing in. */
export class ConnectApp extends Model {
  declare id: number;
  declare title: string;
  declare photoUrlThumb?: string;
}

/** The details of a school. Users get them without signing in. */
export class Tutorial extends Model {
  declare schoolDetails: {
    schoolName: string;
    schoolAddress: string;
    schoolContactNo: string;
    schoolEmail: string;
    schoolWebsite: string;
    currencyType: string;
    '2faEnabled': boolean;
    smsOtpEnabled: boolean;
  };
  declare imageDetails?: { logoProfileUrl: string; coverUrl: string };
  declare contactDetails?: { contactName: string; contactNumber: string; contactEmail: string };
  declare locale: string;
  declare rtl: unknown;
  declare connectAppPages?: ConnectApp[];

  constructor(reply?: object) {
    super(reply, { connectAppPages: ConnectApp });
  }
}
