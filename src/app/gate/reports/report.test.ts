import { Texts } from '../../core/texts/texts.service';
import { GateKind, GateRecord } from '../gate';
import { Column, Row, rowOf, Sorting, sortRows, toggleSorting } from './report';

const DELETED = 'gate_management.deleted_user';
/** Returns the keys of the texts. */
const texts = { get: (key: string) => key } as Texts;

describe('rowOf', () => {
  const person = { user_name: 'Amara', date: '2026-12-21', time_in: '08:10', time_out: '12:30' };
  const visit = { visitor_name: 'Wei Chen', visitee: 'Tomas Berg', employee_number: 'E12' };
  it.each<[GateKind, object, Partial<Row>]>([
    ['userEntry', person, { sNo: 21, userName: 'Amara', dateTime: '2026-12-21 08:10' }],
    ['gatePass', person, { dateTime: '2026-12-21 12:30' }],
    ['gatePass', { ...person, user_type: 'Student' }, { userType: 'gate_management.student' }],
    ['gatePass', { ...person, user_deleted: true }, { userName: DELETED }],
    ['userVisit', visit, { userName: 'Wei Chen', visitee: 'Tomas Berg (E12)', dateTime: '' }],
    ['userVisit', { ...visit, user_deleted: true }, { userName: 'Wei Chen', visitee: DELETED }],
    ['userVisit', { ...visit, visitor_deleted: true }, { userName: DELETED }],
    ['userVisit', { ...visit, employee_number: undefined }, { visitee: 'Tomas Berg' }],
  ])('makes a row from a %s with %j', (kind, record, row) => {
    expect(rowOf(kind, new GateRecord(record), 21, texts)).toMatchObject(row);
  });
});

describe('sorting', () => {
  const rows: Row[] = [
    { sNo: 9, userName: 'Bilal', userType: 'Student' },
    { sNo: 10, userName: 'Amara', userType: 'Student' },
    { sNo: 11, userName: 'Camille', userType: 'Employee' },
  ];
  it.each<[Column[], number[]]>([
    [[], [9, 10, 11]],
    [['userName'], [10, 9, 11]],
    [
      ['userName', 'userName'],
      [11, 9, 10],
    ],
    [
      ['userName', 'userName', 'userName'],
      [9, 10, 11],
    ],
    [
      ['userType', 'userName'],
      [11, 10, 9],
    ],
    [
      ['sNo', 'sNo'],
      [11, 10, 9],
    ],
  ])('sorts the rows after taps on %j', (taps, order) => {
    const sortings = taps.reduce<Sorting[]>((sortings, tap) => toggleSorting(tap, sortings), []);
    expect(sortRows(rows, sortings).map(({ sNo }) => sNo)).toEqual(order);
  });

  it('sorts by date and time, even if the school writes dates in words and uses the 12-hour clock', () => {
    const rows = [
      ['2 December 2026', '09:00 AM'],
      ['21 November 2026', '01:30 PM'],
      ['21 November 2026', '12:05 AM'],
      ['21 November 2026', '08:10 AM'],
      ['21 November 2026', '12:40 PM'],
    ].map(([date, time_in], index) =>
      rowOf('userEntry', new GateRecord({ date, time_in }), index, texts),
    );
    expect(sortRows(rows, [{ column: 'dateTime' }]).map(({ sNo }) => sNo)).toEqual([2, 3, 4, 1, 0]);
  });
});
