/*
 * Checks which requests the attendance service sends, and when, against a test server that records
 * them instead of using the network. A table covers the exact addresses. The other tests cover the
 * two kinds of state that the service keeps between calls: the labels of the last register, and
 * the changes in flight that hold back loading.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Observable, Subject } from 'rxjs';
import { provideTestServer } from '../../testing/server';
import { AppSettings } from '../core/settings/app-settings';
import { AttendanceService } from './attendance.service';

const list = 'api/student_attendances/attendance_list';
const listToMark = `${list}?type=students_and_attendance&verify_eligibility=true&absentees=true`;

/**
 * The order of the parameters matters, because the whole address is compared as text. A missing
 * value also drops the more specific ones after it: without a subject, hour 9 is left out, and
 * without a day, so are the subject and the label. `sort_order` stays, as it is added separately.
 * A leading slash marks the methods that use `urlWithSlash`.
 */
const requests: [address: string, send: (service: AttendanceService) => Observable<unknown>][] = [
  [
    `${listToMark}&batch_id=7&date=2024-05-03&subject_id=3&class_timing_id=9&sort_order=RollNo`,
    (service) => service.loadPeriodAttendanceOnNew(7, '2024-05-03T10:00:00Z', 3, 9, 'RollNo'),
  ],
  [
    `${listToMark}&batch_id=7&sort_order=RollNo`,
    (service) => service.loadPeriodAttendanceOnNew(7, '', 3, 9, 'RollNo'),
  ],
  [
    `/${list}?type=student_reports&batch_id=7&date=2024-05-03&attendance_label_id=4`,
    (service) => service.loadAttendanceReport(7, '2024-05-03', null, 9, 4),
  ],
  [
    `/${list}?type=student_reports&batch_id=7`,
    (service) => service.loadAttendanceReport(7, '', 3, 9, 4),
  ],
  [
    `/${list}?type=notification_status&batch_id=7&date=2024-05-03`,
    (service) => service.loadAttendanceNotificationStatus(7, '2024-05-03', null, 9),
  ],
  [
    'api/student_attendances/batch_subject_attendances?batch_id=7&subject_id=3&date=2024-05-03',
    (service) => service.loadPeriodsOnDate(7, '2024-05-03', 3),
  ],
  [
    'api/student_attendances/batch_subject_attendances?reports=false&batch_id=7&date=2024-05-03&sort_order=RollNo',
    (service) => service.loadPeriodsOn(7, '2024-05-03T10:00:00Z', null, 'RollNo'),
  ],
  [
    'api/student_attendances/batch_students_attendance_list?verify_eligibility=true&class_timing_id=9&batch_id=7&date=2024-05-03&subject_id=3',
    (service) => service.loadPeriodAttendanceOn(7, '2024-05-03', 3, 9),
  ],
  ['api/batches/7/academic_days', (service) => service.loadWorkingDays(7, '', '2024-05-03')],
];

describe('AttendanceService', () => {
  let service: AttendanceService;
  let server: HttpTestingController;

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideTestServer()] });
    service = TestBed.inject(AttendanceService);
    server = TestBed.inject(HttpTestingController);
  });

  it.each(requests)('requests %s', (address, send) => {
    // The request is only sent on subscription. `expectOne` then fails unless exactly one request
    // has this address.
    send(service).subscribe();
    server.expectOne(AppSettings.APP_API_URL + address);
  });

  it('keeps the labels of the last register when the next one fails to load', () => {
    const load = (reply: object) => {
      service.loadPeriodAttendanceOnNew(7, '2024-05-03').subscribe();
      // `url` lacks the parameters, so the end of the path is enough to find the request.
      server.expectOne(({ url }) => url.endsWith(list)).flush(reply);
    };
    load({ success: true, attendance_labels: [{ id: 12, attendance_type: 'Late' }] });
    load({ success: false });
    // "Late" still has its ID from the first reply. "Present" never had a label, so it gives null.
    const labels = ['Late', 'Present'].map((type) =>
      service.getCustomAttendanceLabelIdFromType(type),
    );
    expect(labels).toEqual([12, null]);
  });

  it('loads a register after the change in flight, and other registers at once', () => {
    // This change stays in flight until the test completes it.
    const change = new Subject<void>();
    service.whileChanging(change, 7, '2024-05-03', 3, 9).subscribe();
    // The first lesson is the one being changed, although its date has a time: both give the key
    // `7/2024-05-03/3/9`. Each of the others differs in one part: the hour, the day or the class.
    const lessons: [number, string, number, number][] = [
      [7, '2024-05-03T10:00:00Z', 3, 9],
      [7, '2024-05-03', 3, 10],
      [7, '2024-05-04', 3, 9],
      [8, '2024-05-03', 3, 9],
    ];
    const requestCounts = lessons.map((lesson) => {
      service.loadPeriodAttendanceOnNew(...lesson).subscribe();
      service.loadAttendanceNotificationStatus(...lesson).subscribe();
      // `match` also removes the requests it finds, so each count covers one lesson only.
      return server.match(({ url }) => url.endsWith(list)).length;
    });
    expect(requestCounts).toEqual([0, 2, 2, 2]);
    change.complete();
    // The two requests for the first lesson were held back, not dropped.
    expect(server.match(({ url }) => url.endsWith(list))).toHaveLength(2);
  });
});
