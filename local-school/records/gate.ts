/*
 * Makes sample gate records for a school and describes the forms that such records come from.
 * `gateRecordsOf` builds three lists with `samplesFor`, which sets id, day and additional values,
 * while a callback for each kind derives the person, status and form values from the record's
 * index. `gateSchemaOf` builds the fields on each call, with the school's number of additional
 * fields. Both use the ids 15, 12, 21 and 22 for the additional fields, so they must change
 * together.
 */
import { schoolDays } from './days.ts';
import type { Employee, Person, Student } from './people.ts';
import { chance, dayText } from './samples.ts';
import { perSchool, type School } from './schools.ts';

export type GateKind = 'user_entry_log' | 'gate_pass' | 'visitor_record';

/** A field of a gate form, as the school has defined it. */
export interface GateField {
  type: string;
  label: string;
  optional?: boolean;
  min?: number;
  max?: number;
  options?: string[] | Record<string, string>;
  placeholder?: string;
  otp_setting_enabled?: boolean;
  gate_keeping_addl_field_id?: number;
}

export interface GateRecord {
  id: number;
  /** YYYY-MM-DD. */
  day: string;
  /** The person who comes or goes. For visits, the student that the form names. */
  person: Student | Employee;
  /** The person's record was deleted later. */
  deleted?: boolean;
  visitor_type?: 'parent' | 'visitor';
  visitee?: Employee;
  status?: string;
  /** The values from the form, by the name of the field. */
  values: Record<string, unknown>;
  /** The values of the school's additional fields, by the id of the field. */
  additional: Record<string, unknown>;
}

/** The newest records come first. */
export const gateRecordsOf = perSchool((school): Record<GateKind, GateRecord[]> => {
  // `slice` makes a new list, so adding today doesn't change the one from `schoolDays`. Today is
  // in the list even if it is no school day.
  const days = schoolDays(school).slice(-20);
  const today = dayText(new Date());
  if (!days.includes(today)) days.push(today);
  return {
    user_entry_log: samplesFor(days, (index) => {
      const person = pick<Student | Employee>(
        index % 3 ? school.students : school.employees,
        index,
        1,
      );
      const values = {
        time_in: timeFor(index),
        entry_type: index % 3,
        note: index % 4 ? '' : 'The bus was late.',
        temperature: index % 5 ? '' : '36.6',
      };
      return { person, deleted: index === 4, values };
    }),
    gate_pass: samplesFor(days, (index) => {
      const person = pick<Student | Employee>(
        index % 4 ? school.students : school.employees,
        index,
        2,
      );
      const two_way = index % 5 !== 4;
      // Index 9 also divides by 3, but it is a one-way pass, so the people still outside are those
      // of index 0, 3 and 6. One-way passes get no status and no return time.
      const isOutside = two_way && index % 3 === 0 && index < 12;
      const status = two_way ? (isOutside ? 'return_pending' : 'completed') : undefined;
      const values = {
        two_way,
        time_out: timeFor(index),
        time_in: two_way && !isOutside ? '14:10' : '',
        allowed_time: 2,
        reason: index % 2 ? 'Dentist' : 'Music lesson in the old town',
      };
      return { person, deleted: index === 7, status, values };
    }),
    visitor_record: samplesFor(days, (index) => {
      // Students without guardians are left out, because a parent's visit takes its name from
      // `guardians[0]` and would throw without one.
      const student = pick(
        school.students.filter(({ guardians }) => guardians.length),
        index,
        3,
      );
      const visitor_type = index % 3 ? 'parent' : 'visitor';
      const states = ['pending', 'approved', 'denied', 'approved_by_gate_keeper', 'completed'];
      // The index becomes a string because `photo &&` below would drop the number 0. Index 0 gets
      // photo_0.jpg, 2 gets the default, 4 gets photo_4.jpg, and 1 and 3 have none.
      const photo = index === 2 ? 'default' : index % 4 ? undefined : String(index);
      const values = {
        visitor_name:
          visitor_type === 'parent' ? student.guardians[0].full_name : VISITORS[index % 4],
        visitor_contact_no: `7700900${100 + index}`,
        reason: index % 2 ? 'Meeting about the science fair' : 'Delivery for the kitchen',
        time_in: timeFor(index),
        photo: photo && { url: `/local/assets/photos/${photo}.svg`, name: `photo_${photo}.jpg` },
      };
      // The first two visits are pending. After them the states follow the index in steps of five,
      // so index 3 is `approved_by_gate_keeper` and index 5 is pending again.
      const status = index < 2 ? 'pending' : states[index % 5];
      const visitee = school.employees[index % 3 ? 1 : 0];
      return { person: student, deleted: index === 5, visitor_type, visitee, status, values };
    }),
  };
});

/**
 * This constant and the helpers below are declared after the callback that uses them, so the
 * callback can't run before the module has loaded.
 */
const VISITORS = ['Grace Mbeki', 'Tomás Herrera', 'Wei Chen', 'Oluwaseun Babatunde-Okafor'];

/**
 * `chance` must stay below 1 for the index to fit, and the list needs at least one row, or the
 * result is undefined.
 */
const pick = <Row>(rows: Row[], index: number, seed: number): Row =>
  rows[Math.floor(chance(index, seed) * rows.length)];

/** Each day has records at five times, from 11 o'clock back to 7 o'clock. */
const timeFor = (index: number) =>
  `${String(11 - (index % 5)).padStart(2, '0')}:${10 + (index % 7) * 6}`;

/**
 * Index 0 gets id 45 and the last of the `days`, index 44 gets id 1 and the ninth day from the
 * end. Five records share a day, and a list that is too short falls back to its first day.
 */
const samplesFor = (
  days: string[],
  make: (index: number) => Omit<GateRecord, 'id' | 'day' | 'additional'>,
): GateRecord[] =>
  Array.from({ length: 45 }, (_, index) => ({
    id: 45 - index,
    day: days.at(-1 - Math.floor(index / 5)) ?? days[0],
    additional: { 15: index % 2, 12: index % 2 ? ['Laptop'] : [], 21: index % 3 === 0, 22: '0042' },
    ...make(index),
  }));

/**
 * The 0 keeps `Math.max` from returning -Infinity for an empty list, so the first id is 1.
 */
export const nextId = (records: GateRecord[]): number =>
  Math.max(0, ...records.map(({ id }) => id)) + 1;

/** The fields of a gate form. The number of additional fields differs between the schools. */
export function gateSchemaOf(
  { client_id, locale }: School,
  kind: GateKind,
  visitorType?: string,
): { fields: Record<string, GateField>; additional: GateField[] } {
  const label = (english: string, arabic: string) => (locale === 'ar' ? arabic : english);
  const time = (text: string): GateField => ({ type: 'date_time', label: text, optional: false });
  const id = (text: string): GateField => ({ type: 'integer', label: text, optional: false });
  const reason: GateField = {
    type: 'text_area',
    label: label('Reason', 'السبب'),
    optional: false,
    min: 3,
    max: 200,
  };
  // All three forms are built, and `kind` selects one at the end. `visitorType` matters just for
  // visits: unless it is `parent`, the spread of `false` adds no `guardian_id`.
  const fields: Record<GateKind, Record<string, GateField>> = {
    user_entry_log: {
      user_id: id('User'),
      time_in: time(label('Time In', 'وقت الدخول')),
      entry_type: {
        type: 'select',
        label: label('Entry Type', 'نوع الدخول'),
        optional: true,
        options: entryTypesOf(locale),
      },
      temperature: {
        type: 'text',
        label: label('Temperature', 'درجة الحرارة'),
        optional: true,
      },
      note: { type: 'text_area', label: label('Note', 'ملاحظة'), optional: true },
    },
    gate_pass: {
      two_way: { type: 'check_box', label: label('Two Way', 'ذهاب وعودة'), optional: true },
      time_out: time(label('Time Out', 'وقت الخروج')),
      allowed_time: {
        type: 'integer',
        label: label('Allowed Time(in hours)', 'المدة (بالساعات)'),
        optional: true,
      },
      reason,
      user_id: id('User'),
    },
    visitor_record: {
      student_id: id('Student'),
      ...(visitorType === 'parent' && { guardian_id: id('Guardian') }),
      visitor_name: {
        type: 'text',
        label: label('Visitor Name', 'اسم الزائر'),
        optional: false,
        min: 3,
      },
      visitor_contact_no: {
        type: 'integer',
        label: label('Mobile Number', 'رقم الجوال'),
        optional: false,
        otp_setting_enabled: true,
      },
      mobile_verified: { type: 'boolean', label: 'Mobile Verified', optional: true },
      visitor_photo: { type: 'file', label: label('Visitor Photo', 'صورة الزائر'), optional: true },
      visitee_id: { type: 'integer', label: 'Visitee', optional: false },
      time_in: time(label('Time In', 'وقت الدخول')),
      reason,
      additional_visitors: { type: 'array', label: 'Additional Visitors', optional: true },
    },
  };
  const additional: GateField[] = [
    {
      gate_keeping_addl_field_id: 15,
      type: 'select',
      label: 'Gate',
      optional: true,
      options: { river: 'River gate', town: 'Town gate' },
    },
    {
      gate_keeping_addl_field_id: 12,
      type: 'check_box',
      label: 'Belongings',
      optional: true,
      options: ['Bag', 'Laptop', 'Instrument'],
    },
    {
      gate_keeping_addl_field_id: 21,
      type: 'check_box',
      label: 'Badge handed out',
      optional: true,
    },
    { gate_keeping_addl_field_id: 22, type: 'integer', label: 'Badge number', optional: true },
  ];
  // `??` keeps the 0 of `alnoor`, where `||` would move on to the default. Fields are taken from
  // the front, so a school with two gets 15 and 12, and reordering the list changes which ones a
  // school has.
  const count = { alnoor: 0, hilltop: 2 }[client_id] ?? (kind === 'gate_pass' ? 2 : 4);
  return { fields: fields[kind], additional: additional.slice(0, count) };
}

/**
 * The sample log stores `entry_type` as a number from 0 to 2, so both languages need the same
 * order and length.
 */
export const entryTypesOf = (locale: string): string[] =>
  locale === 'ar'
    ? ['وصول متأخر', 'خارج أوقات الدوام', 'بطاقة منسية']
    : ['Late arrival', 'Outside school hours', 'Forgotten card'];

/** Gate forms send the `user_id` of a person, not the `id`. */
export const findByUserId = (people: Person[], userId: unknown): Person | undefined =>
  people.find(({ user_id }) => String(user_id) === String(userId));
