/*
 * Checks the exact addresses that `BatchProvider` requests, and that `Batch` turns the nested
 * timetable of a server record into models. No request leaves the test, because the test server
 * only records it.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Observable } from 'rxjs';
import { provideTestServer } from '../../../testing/server';
import { AppSettings } from '../settings/app-settings';
import { Batch } from './batch';
import { BatchProvider } from './batch.provider';

/**
 * Each address follows `APP_API_URL`. Those of `loadAllBatches` begin with a slash because that
 * method writes one after the base address, unlike the others.
 */
const requests: [address: string, send: (batches: BatchProvider) => Observable<unknown>][] = [
  ['/api/batches/?scope=all', (batches) => batches.loadAllBatches()],
  ['/api/batches/?scope=all&course_id=7', (batches) => batches.loadAllBatches('7')],
  ['api/batches/7%2F8/subjects.json', (batches) => batches.loadBatchSubjects('7/8')],
  // Some pages send null for the choice "All".
  ['api/batches/null/subjects.json', (batches) => batches.loadBatchSubjects(null)],
  ['api/batches/7/students.json?page=0', (batches) => batches.loadBatchStudents(7)],
  // Some classes have no end date.
  [
    'api/student_attendances/batch_reports?batch_id=3&start_date=2024-05-03',
    (batches) => batches.loadBatchAttendance(3, '2024-05-03', undefined),
  ],
  [
    'api/student_attendances/batch_students_attendance_list?batch_id=3&date=2024-05-03&subject_id=5&absentees=true&class_timing_id=9',
    (batches) => batches.loadBatchStudentsAttendanceListSubjects(3, '2024-05-03', 5, 9),
  ],
];

it.each(requests)('requests %s', (address, send) => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  // `HttpClient` sends nothing until someone subscribes.
  send(TestBed.inject(BatchProvider)).subscribe();
  // Compares the whole address with its parameters, so their order matters too. Fails if there is
  // no such request, or more than one.
  TestBed.inject(HttpTestingController).expectOne(AppSettings.APP_API_URL + address);
});

it('has the current lessons of a class', () => {
  const batch = new Batch({
    full_name: 'Grade 5 - A',
    timetable_data: { total: 6, periods: [{ subject_name: 'French', start_time: '08:15 AM' }] },
  });
  // The name has passed through two levels of models: `BatchTimetable`, then `TimetablePeriod`.
  expect(batch.timetableData?.periods?.[0].subjectName).toBe('French');
  expect(new Batch({ timetable_data: null }).timetableData).toBeNull();
});
