/*
 * Sends a school's name, contacts, pictures and language settings from one path that is open
 * without sign-in. Most values come from the school's record, and picture paths are built from its
 * `client_id`. The information pages are listed without their content, which is loaded by id from
 * a path of its own.
 */
import type { Feature } from '../feature.ts';
import { schoolPages } from './school-pages.ts';

/**
 * Built once, as the list doesn't depend on the school. An empty photo path stays empty and gets
 * no suffix.
 */
const pages = schoolPages.map(({ id, title, photo_url }) => ({
  id,
  title,
  photo_url_thumb: photo_url && `${photo_url}?thumb`,
}));

/** The details of a school. The app shows them before the user signs in. */
export const feature: Feature = ({ open }) => {
  open.get('/api/schools/details.json', (c) => {
    const { title, client_id, domain, locale, rtl, address, phone, currency } = c.var.school;
    return c.json({
      school_details: {
        school_name: title,
        school_address: address,
        school_contact_no: phone,
        school_email: `office@${domain}`,
        school_website: domain,
        currency_type: currency,
        '2fa_enabled': true,
        sms_otp_enabled: true,
      },
      image_details: {
        logo_profile_url: `/local/assets/${client_id}/logo.svg`,
        cover_url: `/local/assets/${client_id}/cover.svg`,
      },
      contact_details: {
        contact_name: c.var.school.employees[0].full_name,
        contact_number: phone,
        contact_email: `office@${domain}`,
      },
      locale,
      rtl: Number(rtl),
      connect_app_pages: client_id === 'hilltop' ? undefined : pages,
    });
  });
};
