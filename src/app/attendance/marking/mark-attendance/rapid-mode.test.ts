/*
 * Taps a mark in `RapidMode`, loses the replies and moves a fake clock forward, to show that the
 * mark stays unknown until the server answers and that loading then stops.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../../testing/server';
import { CommonService } from '../../../core/feedback/common.service';
import { Failures } from '../../../core/loading/failures.service';
import { Batch } from '../../../core/school/batch';
import { Texts } from '../../../core/texts/texts.service';
import { RapidMode } from './rapid-mode';

/**
 * The id matches the row below, so `loadMark` finds this student. The record counts as absent.
 */
const student = { id: 7, full_name: 'Amara Okafor', attendance: { id: 1 } };

// After a refusal, the row falls back to the last known mark, Present, and the tap counts as
// unsaved.
it.each([
  { answer: 'the mark', status: 200, type: 'Absent' },
  { answer: 'a refusal', status: 422, type: 'Present' },
])(
  'after a lost reply, loads the mark until the server answers with $answer',
  ({ status, type }) => {
    // Must come before the tap, because the pauses between attempts use timers.
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    TestBed.configureTestingModule({
      providers: [
        provideTestServer(),
        { provide: CommonService, useValue: { closeToast: vi.fn(), presentToast: vi.fn() } },
        { provide: Failures, useValue: {} },
        { provide: Texts, useValue: { get: (key: string) => key } },
      ],
    });
    const fixture = TestBed.createComponent(RapidMode);
    // Without an `attendanceId` there is nothing to delete, so the first request already stores
    // the mark.
    fixture.componentRef.setInput('data', { id: 7, attendanceId: null, type: 'Present' });
    fixture.componentRef.setInput('register', { batch: { id: 3 } as Batch, date: '2026-10-05' });
    const mode = fixture.componentInstance;
    const server = TestBed.inject(HttpTestingController);
    const loseReply = (path: string) =>
      server.expectOne(({ url }) => url.includes(path)).error(new ProgressEvent('error'));

    mode.markType('Absent');
    loseReply('rapid_attendance');
    // The lost save triggers this load at once. Its loss starts the repetition every 5 seconds.
    loseReply('attendance_list');
    vi.advanceTimersByTime(5_000);
    loseReply('attendance_list');
    expect(mode.isUnknown()).toBe(true);
    vi.advanceTimersByTime(5_000);
    server
      .expectOne(({ url }) => url.includes('attendance_list'))
      .flush({ success: true, students: [student] }, { status, statusText: 'Any' });
    expect(mode.isUnknown()).toBe(false);
    expect(mode.row().type).toBe(type);
    expect(mode.isUnsaved()).toBe(type !== 'Absent');
    // Twelve more pauses pass. `verify` would fail if another request had been sent.
    vi.advanceTimersByTime(60_000);
    server.verify();
  },
);
