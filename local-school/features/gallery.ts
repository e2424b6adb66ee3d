/*
 * Serves photo albums that are computed from two short tables, one of occasions and one of
 * captions. `albumsOf` makes 33 albums in the language of the school. The first route lists a page
 * of them with a count and a last thumbnail, and the second finds one by its id and pages through
 * its photos.
 */
import { listFor, pageOf, type Feature } from '../feature.ts';
import { perSchool } from '../records/schools.ts';

interface Album {
  id: number;
  name: string;
  photos: { photo_url: string; photo_url_thumb: string; description: string }[];
}

/** `scene` is the index of the drawing that all photos of the album show. */
const OCCASIONS: [name: string, arabic: string, photos: number, scene: number][] = [
  ['Sports day', 'اليوم الرياضي', 131, 1],
  ['Science fair', 'معرض العلوم', 34, 5],
  [
    'Grade 5 at the lighthouse: two days of wind, waves and wet socks',
    'الصف الخامس في المنارة: يومان من الرياح والأمواج والجوارب المبللة',
    57,
    3,
  ],
  ['Our new library', 'مكتبتنا الجديدة', 1, 0],
  ['Winter concert', 'حفل الشتاء', 22, 4],
  ['Photos to come', 'صور قادمة', 0, 0],
  ['Art week', 'أسبوع الفن', 40, 2],
];
/**
 * Captions repeat by the position of a photo in its album: photo 8 takes the entry at index 3,
 * because 8 % 5 is 3.
 */
const CAPTIONS: [caption: string, arabic: string][] = [
  ['', ''],
  ['The relay, just before the last change', 'سباق التتابع قبل التبديل الأخير'],
  ['', ''],
  [
    'Everybody helped to carry the benches back into the hall, and nobody complained, although it had begun to rain and the buses were already waiting at the gate.',
    'ساعد الجميع في إعادة المقاعد إلى القاعة، ولم يتذمر أحد رغم أن المطر بدأ يهطل وأن الحافلات كانت تنتظر عند البوابة.',
  ],
  ['Lunch!', 'وقت الغداء!'],
];

const albumsOf = perSchool(({ locale }) =>
  Array.from({ length: 33 }, (_, index): Album => {
    // The seven occasions repeat, and each round goes back one year. Indexes 0 to 6 are this
    // year's, 7 to 13 last year's, so no two albums share a name.
    const [name, arabic, length, scene] = OCCASIONS[index % OCCASIONS.length];
    const year = new Date().getFullYear() - Math.floor(index / OCCASIONS.length);
    return {
      id: 33 - index,
      name: `${locale === 'ar' ? arabic : name} ${year}`,
      photos: Array.from({ length }, (_, photo) => {
        // The remainder after division by 6 is the scene, and the rest is unique as long as an
        // album has at most 200 photos. Photo 2 of album index 1 with scene 5 gives 6 * 202 + 5 =
        // 1217.
        const photo_url = `/local/assets/photos/${6 * (index * 200 + photo) + scene}.svg`;
        const description = CAPTIONS[photo % CAPTIONS.length][locale === 'ar' ? 1 : 0];
        return { photo_url, photo_url_thumb: `${photo_url}?thumb`, description };
      }),
    };
  }),
);

/** Photo albums. All users see the same ones, the newest first. */
export const feature: Feature = ({ members }) => {
  members.get('/api/galleries', (c) => {
    const albums = pageOf(albumsOf(c.var.school), c.req.query('page'));
    // An album without photos has no `last_image`: the value is undefined, and JSON leaves the key
    // out.
    return c.json({
      albums: listFor(
        c.var.school,
        albums.map(({ id, name, photos }) => ({
          id,
          name,
          last_image: photos.at(-1)?.photo_url_thumb,
          total_photos: photos.length,
        })),
      ),
    });
  });

  members.get('/api/galleries/:id/show_album', (c) => {
    const album = albumsOf(c.var.school).find(({ id }) => id === Number(c.req.param('id')));
    if (!album) return c.json({ error: 'There is no such album.' }, 404);
    // The total counts the whole album, so that the app can tell how many pages of 28 there are.
    return c.json({
      album_name: album.name,
      total_images: album.photos.length,
      photos: listFor(c.var.school, pageOf(album.photos, c.req.query('page'), 28)),
    });
  });
};
