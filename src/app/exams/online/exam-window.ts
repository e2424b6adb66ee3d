import { WindowEvent } from '../../core/platform/watched-window';

const PAGES = {
  start: '/online_student_exam/start_exam',
  save: '/online_student_exam/save_exam',
  finish: '/online_student_exam/finish_exam',
  dashboard: '/user/mobile_dashboard',
};

/**
 * Tells whether an event in the window of the exam ends it, and with which toast for the student.
 * Returns undefined while the exam goes on. If the window has a back button, the exam also goes on after a failed
 * save: the student can go back to their answers and send them again.
 */
export function endOf(
  { type, url }: WindowEvent,
  hasBackButton: boolean,
): { toast?: string } | undefined {
  const isPage = (page: keyof typeof PAGES) => url.includes(PAGES[page]);
  if (type === 'loaderror') {
    if (isPage('save')) return hasBackButton ? undefined : { toast: 'toast.error_save_exam' };
    return isPage('start') ? { toast: 'toast.error_start_exam' } : {};
  }
  if (isPage('save')) return undefined;
  // The server has opened its own dashboard instead of the exam.
  if (isPage('dashboard')) return { toast: 'toast.error_load_exam' };
  return isPage('finish') ? {} : undefined;
}
