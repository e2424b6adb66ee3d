import { Role } from '../../core/user/role';
import { Dashboard, keepLastingParts } from './dashboard';
import { featuresOf } from './features';

const names = (reply: object, role: Role = 'employee') =>
  featuresOf(new Dashboard(reply), role).map(({ name }) => name.replace('home.', ''));

describe('the features on the home page', () => {
  it.each<[reply: object, role: Role, more: string[]]>([
    [{}, 'employee', []],
    [{ transport: true }, 'employee', ['transport']],
    [{ transport: 1 }, 'employee', []],
    [{ transport: 1 }, 'student', ['transport']],
    [{ gallery: true }, 'employee', ['gallery']],
    [{ gallery: 0 }, 'employee', []],
    [{ student_attendance: true }, 'employee', ['attendance']],
    [{ student_attendance: true }, 'guardian', []],
    [{ attendances: {} }, 'guardian', ['attendance']],
    [{ online_exam: {} }, 'guardian', []],
    [{ online_exam: {} }, 'student', ['online_exam']],
    [{ assignment_logs: {} }, 'student', []],
    [{ student_documents: {} }, 'employee', []],
  ])('follow from the reply %j and the role %s', (reply, role, more) => {
    const always =
      role === 'employee' ? ['timetable', 'my_leaves'] : ['timetable', 'fees', 'exam_reports'];
    expect(names(reply, role).sort()).toEqual([...always, ...more].sort());
  });

  it.each([
    ['gallery', { gallery: true }, undefined],
    ['gallery', { gallery: 3 }, ['home.new_album_count', 3]],
    ['timetable', {}, ['home.available_classes', 0]],
    ['events', { events: { total: 0 } }, undefined],
    ['leave_requests', { leave_requests: { pending_count: 2 } }, ['home.pending_leave_request', 2]],
  ])('%s has the right badge for %j', (name, reply, count) => {
    const dashboard = new Dashboard(reply);
    const feature = featuresOf(dashboard, 'employee').find(
      (feature) => feature.name === `home.${name}`,
    );
    expect(feature!.count?.(dashboard)).toEqual(count);
  });
});

describe('a later dashboard of the same account', () => {
  const before = {
    events: { total: 1, events: [{ title: 'Fair' }] },
    student_attendance: true,
    gradebook: {},
    gallery: 2,
  };
  const after = (reply: object) => keepLastingParts(new Dashboard(reply), new Dashboard(before));

  it('keeps some parts that its reply lacks, and drops others', () => {
    const dashboard = after({});
    expect(dashboard.events?.events[0].title).toBe('Fair');
    expect(dashboard.studentAttendance).toBe(true);
    expect([dashboard.gradebook, dashboard.gallery]).toEqual([undefined, undefined]);
  });

  it('removes the attendance feature if the reply says so', () => {
    expect(after({ student_attendance: false }).studentAttendance).toBe(false);
  });
});
