/*
 * Lets employees read and change attendance registers and notify guardians about absences. A
 * register is not a stored object: registerOf works it out from the class, day and lesson in the
 * request, and belongsTo then picks the absence records that fall within it. Reading combines the
 * register's students with those records, while saving goes through saveMarks, which adds a record
 * for an absent or late student and removes it for a present one. A student without a record
 * therefore counts as present. Both routes that save marks check isLocked before they write.
 */
import { listFor, only, type Feature, type SchoolContext } from '../feature.ts';
import { absencesOf, labelsOf, mark, unmark, type Absence } from '../records/attendance.ts';
import { dateOf, hourText, isSchoolDay, lessonsOn } from '../records/days.ts';
import { notify } from '../records/notifications.ts';
import { takes, type Student, type Subject } from '../records/people.ts';
import { daysFromNow, dayText } from '../records/samples.ts';
import type { School } from '../records/schools.ts';

/** Older registers are read-only. */
const DAYS_TO_MARK = 14;

/**
 * One student's entry, sent either within the attendance list of update_attendances or as the body
 * of rapid_attendance.
 */
interface Mark {
  student_id: number;
  /** False if the student was present. Otherwise, the student was absent or, with a label, late. */
  absent?: boolean;
  /**
   * Looked up among the school's labels when saved. Null or an unknown id finds none, which makes
   * the record a plain absence.
   */
  attendance_label_id?: number | null;
  reason?: string | null;
  /**
   * The two halves matter for daily registers only; saveMarks drops them when the register belongs
   * to a lesson.
   */
  forenoon?: boolean;
  afternoon?: boolean;
}

/** The register of a class for a day. Some classes have a register for each lesson. */
interface Register {
  /**
   * Kept as text with the year first, so that days can be compared as strings.
   */
  day: string;
  students: Student[];
  lesson?: { class_timing_id: number; subject: Subject };
}

/** Finds the register that a request names. If there is none, returns an error message. */
function registerOf(school: School, params: Record<string, unknown>): Register | string {
  // A missing or unreadable batch_id becomes NaN, which equals no id, so it ends in the error
  // below.
  const batch = school.batches.find(({ id }) => id === Number(params['batch_id']));
  // The day may arrive under either name; date wins if both are sent.
  const day = String(params['date'] ?? params['month_date']);
  // An invalid date turns into NaN as a number, which is how unreadable days are caught before
  // isSchoolDay gets them.
  if (!batch || isNaN(Number(dateOf(day)))) return 'There is no such class or day.';
  if (!isSchoolDay(school, day)) return 'There is no school that day.';
  const students = school.students.filter((student) => student.batch === batch);
  // A daily register has no lesson, and belongsTo relies on that to tell its records from those of
  // lessons.
  if (batch.attendance_type === 'Daily') return { day, students };

  // The period alone is not enough: a lesson can hold several subjects, as electives do, so the
  // subject is then searched within the lesson of this class.
  const class_timing_id = Number(params['class_timing_id']);
  const subject = lessonsOn(school, day)
    .find((lesson) => lesson.batch === batch && lesson.class_timing_id === class_timing_id)
    ?.subjects.find(({ id }) => id === Number(params['subject_id']));
  if (!subject) return 'There is no such lesson that day.';
  // In an elective, only part of the class takes the subject, so the register lists just those
  // students.
  return {
    day,
    students: students.filter((student) => takes(student, subject)),
    lesson: { class_timing_id, subject },
  };
}

/**
 * The comparison is strict: a day exactly 14 days ago can still be marked, and one 15 days ago
 * cannot.
 */
const isLocked = ({ day }: Register) => day < dayText(daysFromNow(-DAYS_TO_MARK));

/**
 * Takes the register first and returns a test for filter or unmark. Without a lesson, the last
 * condition compares with undefined, so a daily register matches only records that have no period.
 * The subject is not compared; the student list already narrows it.
 */
const belongsTo =
  ({ day, lesson, students }: Register) =>
  (absence: Absence) =>
    absence.day === day &&
    students.includes(absence.student) &&
    absence.class_timing_id === lesson?.class_timing_id;

const refuse = (c: SchoolContext, error: string) => c.json({ error }, 422);

/** The attendance registers, and notifications to the families of absent or late students. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');

  members.get('/api/student_attendances/attendance_list', staff, (c) => {
    const { school } = c.var;
    const register = registerOf(school, c.req.query());
    if (typeof register === 'string') return refuse(c, register);
    const absences = absencesOf(school).filter(belongsTo(register));
    const labels = labelsOf(school);

    // This variant lists absence records rather than students, so students who were present do not
    // appear in it.
    if (c.req.query('type') === 'notification_status') {
      const attendances = absences.map(({ id, student, label, notification_sent }) => ({
        id,
        student: { full_name: student.full_name, admission_no: student.admission_no },
        attendance_label: label && { attendance_type: label.attendance_type },
        notification_sent,
      }));
      return c.json({ success: true, attendances: listFor(school, attendances) });
    }

    // A missing id gives NaN and then undefined, which switches the label filter off.
    const label = Number(c.req.query('attendance_label_id')) || undefined;
    const listed = register.students.filter(
      (student) =>
        !label ||
        absences.some((absence) => absence.student === student && absence.label?.id === label),
    );
    // Null for attendance tells the reader that the student has no record in this register and was
    // present.
    const students = listed.map((student) => {
      const absence = absences.find((absence) => absence.student === student);
      return {
        id: student.id,
        full_name: student.full_name,
        admission_no: student.admission_no,
        roll_number: student.roll_no,
        attendance: absence
          ? {
              id: absence.id,
              reason: absence.reason,
              forenoon: absence.forenoon,
              afternoon: absence.afternoon,
              attendance_label: absence.label && { attendance_type: absence.label.attendance_type },
            }
          : null,
      };
    });
    // The count in statistics is that of the whole register, even if a label filter has shortened
    // the student list. For other request types, the spread of false adds no field.
    return c.json({
      success: true,
      ...(c.req.query('type') === 'student_reports' && {
        statistics: { all: String(register.students.length) },
      }),
      attendance_labels: labels.map(({ id, attendance_type }) => ({ id, attendance_type })),
      is_attendance_locked: isLocked(register),
      // The servers use different names for this field.
      [school.locale === 'ar' ? 'custome_attendance_enabled' : 'is_custom_attendance_enable']:
        labels.length > 0,
      students: listFor(school, students),
    });
  });

  members.get('/api/student_attendances/batch_subject_attendances', staff, (c) => {
    const { school, account } = c.var;
    const { batch_id, date = dayText(new Date()), subject_id } = c.req.query();
    const teachersOf = ({ teachers }: Subject) =>
      teachers.map(({ id, full_name }) => ({ id, name: full_name }));
    const absences = absencesOf(school).filter((absence) => absence.day === date);
    // Both period and subject must match, because the electives of one period share its
    // class_timing_id but have separate registers.
    const absenteesIn = (lesson: number, subject: Subject) => ({
      no_absentees: absences.filter(
        (absence) => absence.class_timing_id === lesson && absence.subject === subject,
      ).length,
    });
    // Lessons without subjects are dropped first, and the mapping depends on it, since it reads
    // subjects[0]. That first subject also decides the form: electives are sent as a list with
    // teachers and absentees for each subject, other lessons carry these fields directly.
    const periods = lessonsOn(school, date)
      .filter(({ batch, subjects }) => batch.id === Number(batch_id) && subjects.length)
      .filter(({ subjects }) => !subject_id || subjects.some(({ id }) => id === Number(subject_id)))
      .map(({ class_timing_id, subject_name, subjects, start_time, end_time }) => ({
        class_timing_id,
        subject_name,
        start_time: hourText(school, start_time),
        end_time: hourText(school, end_time),
        ...(subjects[0].elective_group
          ? {
              subjects: subjects.map((subject) => ({
                id: subject.id,
                name: subject.name,
                employees: teachersOf(subject),
                ...absenteesIn(class_timing_id, subject),
              })),
            }
          : {
              subject_id: subjects[0].id,
              employees: teachersOf(subjects[0]),
              ...absenteesIn(class_timing_id, subjects[0]),
            }),
      }));
    return c.json({
      success: true,
      date,
      is_alternate_admin: account.username === 'careful',
      periods: listFor(school, periods),
    });
  });

  /** Saves the marks from a request. Students who were present need no record. */
  const saveMarks = (school: School, { day, students, lesson }: Register, marks: Mark[]) =>
    marks.flatMap(({ student_id, absent, attendance_label_id, reason, forenoon, afternoon }) => {
      // The search covers the register's students only, so an id from another class or elective is
      // skipped without an error and the other marks are still saved.
      const student = students.find(({ id }) => id === student_id);
      if (!student) return [];
      // Only an explicit false means present. If absent is left out, the student is recorded as
      // absent or late.
      if (absent === false) {
        // The test joins student and register, so the student's records for other days or lessons
        // stay.
        unmark(
          school,
          (absence) => absence.student === student && belongsTo({ day, students, lesson })(absence),
        );
        return [];
      }
      const label = labelsOf(school).find(({ id }) => id === attendance_label_id);
      // For a lesson, the period and subject are spread into the record instead of the halves. For
      // a daily register, lesson is undefined and its spread adds nothing.
      const halves = lesson ? {} : { forenoon, afternoon };
      return mark(school, { student, day, reason: reason ?? '', label, ...halves, ...lesson });
    });

  members.post('/api/student_attendances/update_attendances', staff, async (c) => {
    // Everything beside the attendance list names the register and goes to registerOf.
    const { attendance, ...params } = await c.req.json<{ attendance: Mark[] }>();
    const register = registerOf(c.var.school, params);
    if (typeof register === 'string') return refuse(c, register);
    // Checked before saving, so a locked register is left unchanged as a whole. The refusal has
    // the normal status and shows only in the success field.
    if (isLocked(register)) return c.json({ success: false });
    saveMarks(c.var.school, register, attendance);
    return c.json({ success: true });
  });

  members.post('/api/student_attendances/rapid_attendance', staff, async (c) => {
    const sent = await c.req.json<Mark>();
    // The body also holds the fields that name the register, which Mark does not declare.
    // Spreading it gives a plain object type that fits the Record parameter, which an interface
    // does not.
    const register = registerOf(c.var.school, { ...sent });
    if (typeof register === 'string') return refuse(c, register);
    // The list holds a single mark, so at most one record comes back, and the reply has an id only
    // if a record was saved.
    const [marked] = isLocked(register) ? [] : saveMarks(c.var.school, register, [sent]);
    return c.json(marked ? { success: true, attendance: { id: marked.id } } : { success: false });
  });

  members.delete('/api/student_attendances/:id{\\d+}', staff, (c) => {
    const { school } = c.var;
    // The route accepts digits only, so this conversion cannot give NaN.
    const id = Number(c.req.param('id'));
    if (!absencesOf(school).some((absence) => absence.id === id))
      return c.json({ error: 'There is no such record.' }, 404);
    unmark(school, (absence) => absence.id === id);
    return c.json({ success: true });
  });

  members.patch('/api/student_attendances/send_notification', staff, async (c) => {
    const { school, account } = c.var;
    const { attendance_ids } = await c.req.json<{ attendance_ids: string }>();
    // The ids arrive as one comma-separated text: '4,7' becomes [4, 7]. Ids without a record are
    // passed over in the loop.
    const ids = attendance_ids.split(',').map(Number);
    for (const absence of absencesOf(school).filter(({ id }) => ids.includes(id))) {
      const { student, label, subject, day } = absence;
      // The attendance_list route returns this field when it is asked for the notification status.
      absence.notification_sent = true;
      // Records of daily registers have no subject; filtering drops the gap, so the text is then
      // the day alone, without a leading comma.
      const where = [subject?.name, day].filter(Boolean).join(', ');
      notify(school, student.guardians, {
        initiator: account.full_name,
        content:
          school.locale === 'ar'
            ? `سجّل <b>${student.full_name}</b> ${label ? 'متأخرًا' : 'غائبًا'} (${where})`
            : `marked <b>${student.full_name}</b> ${label ? 'late' : 'absent'} (${where})`,
      });
    }
    return c.json({ success: true });
  });
};
