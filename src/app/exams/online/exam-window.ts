import { WindowEvent } from '../../core/platform/watched-window';

const PAGES = {
  start: '/online_student_exam/start_exam',
  save: '/online_student_exam/save_exam',
  finish: '/online_student_exam/finish_exam',
  dashboard: '/user/mobile_dashboard',
};

/** How an exam ends with a page in its window, and what the student is told; nothing while it goes on. */
export function endOf({ type, url }: WindowEvent): { toast?: string } | undefined {
  const isPage = (page: keyof typeof PAGES) => url.includes(PAGES[page]);
  if (type === 'loaderror') {
    if (isPage('save')) return { toast: 'toast.error_save_exam' };
    return isPage('start') ? { toast: 'toast.error_start_exam' } : {};
  }
  if (isPage('save')) return undefined;
  // The school's server shows its own start page in place of the exam.
  if (isPage('dashboard')) return { toast: 'toast.error_load_exam' };
  return isPage('finish') ? {} : undefined;
}
