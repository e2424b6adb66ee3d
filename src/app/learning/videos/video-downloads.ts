import { inject, Service, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { Failures } from '../../core/loading/failures.service';
import { Id, sameId } from '../../core/models/model';
import { AppFiles } from '../../core/platform/app-files';
import { TopicChildren } from '../topics';
import { VoblycoursesProvider } from '../voblycourses.provider';
import { SavedVideos } from './saved-videos';

/** Downloads the videos of lectures, one at a time. A download goes on while the user is on other pages. */
@Service()
export class VideoDownloads {
  private readonly service = inject(VoblycoursesProvider);
  private readonly saved = inject(SavedVideos);
  private readonly files = inject(AppFiles);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);

  /** The current download. */
  readonly running = signal<{ learner: Id; lecture: Id; percent: number } | undefined>(undefined);

  /** Does nothing while another download is running. */
  async download(learner: Id, course: Id, lecture: TopicChildren): Promise<void> {
    if (this.running()) return;
    this.running.set({ learner, lecture: lecture.id, percent: 0 });
    try {
      if (await this.isSaved(learner, lecture))
        return this.showToast('course_detail.file_has_already_been_downloaded');
      const url = await this.findVideo(course, lecture);
      if (url) await this.transfer(learner, lecture, url);
    } finally {
      this.running.set(undefined);
    }
  }

  private async isSaved(learner: Id, { id }: TopicChildren): Promise<boolean> {
    const video = this.saved.of(learner).find((video) => sameId(video.id, id));
    if (!video) return false;
    if (await this.saved.hasFile(video)) return true;
    await this.saved.remove(learner, video);
    return false;
  }

  private async findVideo(
    course: Id,
    { id, courseId }: TopicChildren,
  ): Promise<string | undefined> {
    try {
      const reply = await firstValueFrom(this.service.getDownloads(courseId ?? course, id));
      const content = reply?.content;
      const url = Array.isArray(content) ? content[0]?.file : undefined;
      if (!url) this.showToast('course_detail.unable_to_download');
      return url;
    } catch (error) {
      this.failures.show(error, { forbidden: 'stay' });
      return undefined;
    }
  }

  private async transfer(learner: Id, lecture: TopicChildren, url: string): Promise<void> {
    void this.common.presentToast('toast.downloading', 1000);
    // Read it now, because the user may change the account before the download ends.
    const { service } = this.saved;
    try {
      const localurl = await this.files.save(this.saved.nameFor(lecture), url, (part) =>
        this.running.set({ learner, lecture: lecture.id, percent: Math.floor(part * 100) }),
      );
      this.saved.add(learner, { ...lecture, localurl, service });
      this.showToast('course_detail.file_downloaded_sucessfully');
    } catch {
      this.showToast('course_detail.error_downloading_the_file');
    }
  }

  private showToast(text: string): void {
    void this.common.presentToast(text, 2000);
  }
}
