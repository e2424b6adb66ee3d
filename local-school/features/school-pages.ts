/*
 * Holds the information pages and serves a single one by its id. The array is also the source of
 * the page list in the school details, which sends id, title and photo but no content. An id there
 * must therefore exist here.
 */
import type { Feature } from '../feature.ts';

interface SchoolPage {
  id: number;
  title: string;
  /**
   * Can be empty. The page list adds its suffix only to a path that isn't.
   */
  photo_url: string;
  /** HTML. */
  content: string;
}

/**
 * Ids must be unique, because the lookup stops at the first match.
 */
export const schoolPages: SchoolPage[] = [
  {
    id: 1,
    title: 'Our house rules',
    photo_url: '/local/assets/photos/12.svg',
    content:
      '<h2>Be kind</h2><p>Greet each other, wait for each other, <b>help</b> each other.</p><ul><li>Phones stay in the bag until the last bell.</li><li>The lift is for those who need it.</li></ul><p>The whole text: https://riverside.example/rules (four pages). Questions? Write to rules@riverside.example.</p>',
  },
  {
    id: 2,
    title: 'Term dates, opening hours of the office and how to find us',
    photo_url: '',
    content:
      '<table border="1"><tr><th>Term</th><th>From</th><th>Until</th></tr><tr><td>Autumn</td><td>1 September</td><td>19 December</td></tr><tr><td>Spring</td><td>6 January</td><td>3 April</td></tr><tr><td>Summer</td><td>20 April</td><td>17 July</td></tr></table><p>The office is open from 7:30 to 16:00. <a href="tel/+442079460000" target-data="call">Call us</a> or <a href="https://riverside.example/map" target-data="webulr">see the map</a>.</p><p><img src="/local/assets/photos/7.svg" alt="The gate, seen from the river"></p>',
  },
];

/** Pages with information about the school. They need no sign-in. */
export const feature: Feature = ({ open }) => {
  open.get('/api/connect_app_pages/:id', (c) => {
    const page = schoolPages.find(({ id }) => id === Number(c.req.param('id')));
    // An unknown id or one that is no number gets `success: false` with HTTP status 200.
    return c.json(page ? { success: true, connect_app_page: page } : { success: false });
  });
};
