/*
 * Answers one open request with the school's name, contact details, pictures, language and pages,
 * so that the app can show them before sign-in. Title, domain and locale come from the school's
 * record, while the postal address, phone number and currency are the same for all schools. Pages
 * without a photo get no `?thumb` address.
 */
import type { Feature } from '../feature.ts';
import { schoolPages } from './school-pages.ts';

/** What a school tells of itself before anybody signs in. */
export const feature: Feature = ({ open }) => {
  open.get('/api/schools/details.json', (c) => {
    const { title, client_id, domain, locale, rtl } = c.var.school;
    return c.json({
      school_details: {
        school_name: title,
        school_address: '12 River Road<br>Riverside',
        school_contact_no: '+44 20 7946 0000',
        school_email: `office@${domain}`,
        school_website: domain,
        currency_type: '£',
        '2fa_enabled': false,
        sms_otp_enabled: false,
      },
      image_details: {
        logo_profile_url: `/local/assets/${client_id}/logo.svg`,
        cover_url: `/local/assets/${client_id}/cover.svg`,
      },
      contact_details: {
        contact_name: 'School office',
        contact_number: '+44 20 7946 0000',
        contact_email: `office@${domain}`,
      },
      locale,
      rtl,
      connect_app_pages: schoolPages.map(({ id, title, photo_url }) => ({
        id,
        title,
        photo_url_thumb: photo_url && `${photo_url}?thumb`,
      })),
    });
  });
};
