import type { Feature, SchoolContext } from '../feature.ts';

const STOPS = ['Old Town', 'Harbour', 'Mill Lane', 'Lighthouse Road', 'Station', 'Hill Farm'];
const ARABIC_STOPS = [
  'المدينة القديمة',
  'الميناء',
  'شارع الطاحونة',
  'المنارة',
  'المحطة',
  'المزرعة',
];

const stopOf = (c: SchoolContext, line: number) =>
  (c.var.school.locale === 'ar' ? ARABIC_STOPS : STOPS)[line % STOPS.length];

/** Each line has one bus. */
const vehicleOf = (line: number) => ({ vehicle_id: 40 + line, vehicle_stop_id: 400 + line });
const plateOf = (line: number) => `RV21 ${String.fromCharCode(65 + (line % 26))}BX`;

/** An absolute address, because real schools have their maps on another server. */
const mapOf = (c: SchoolContext, line: number) =>
  new URL(`/local/assets/buses/${line}`, c.req.url).href;

/** A line in the reply to a student who uses it. */
const ownLine = (c: SchoolContext, line: number) => ({
  id: line,
  name: `${line} ${stopOf(c, line)}`,
  vehicle_no: plateOf(line),
  ...vehicleOf(line),
});

const lineToFollow = (c: SchoolContext, line: number) => ({
  id: String(line),
  title: `${line} ${stopOf(c, line)}`,
  reg_number: plateOf(line),
  route_code: `R-${line}`,
  direction: 'pickup',
  ...vehicleOf(line),
  // This line has a map at any time. For the others, the app must ask where the bus is.
  ...(line === 2 && { url: mapOf(c, line) }),
});

/** The school buses: the lines of a student, and the position of each bus. */
export const feature: Feature = ({ members }) => {
  members.get('/api/transports', (c) => {
    const { account, studentId } = c.var;
    if (studentId) {
      const line = 3 + (studentId % 25);
      // Half of the students walk home, for example one of the two children of `guardian`.
      const walksHome = studentId % 2 === 0;
      return c.json({
        success: true,
        transport_details: [
          {
            id: 7000 + studentId,
            pickup_route_details: { ...ownLine(c, line), pickup_time: '07:25 AM' },
            ...(!walksHome && {
              drop_route_details: { ...ownLine(c, line + 1), drop_time: '02:40 PM' },
            }),
          },
        ],
      });
    }
    const isHead = account.rights.includes('administrator');
    const lines = isHead ? 0 : account.rights.includes('gate') ? 30 : 2;
    const tracking_details = Array.from({ length: lines }, (_, index) =>
      lineToFollow(c, index + 1),
    );
    return c.json({ success: true, tracking_details });
  });

  members.get('/api/transports/:id', (c) => {
    const line = Number(c.req.query('route_id'));
    const isBus = c.req.query('vehicle_id') === String(vehicleOf(line).vehicle_id);
    // In the morning, no bus takes students home.
    const isUnderWay = c.req.query('direction') !== 'drop' || new Date().getHours() >= 12;
    if (!isBus || !isUnderWay) return c.json({ status: 'not_trackable' });
    const tracking = {
      status: 'trackable',
      url: mapOf(c, line),
      last_message:
        c.var.school.locale === 'ar'
          ? `غادرت الحافلة ${stopOf(c, line)}.`
          : `The bus has left ${stopOf(c, line)}.`,
      last_message_time: new Date().toISOString(),
    };
    return c.json(line % 2 ? { body: tracking } : tracking);
  });
};
