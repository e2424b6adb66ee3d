import { inject, Service, signal } from '@angular/core';
import { Id } from '../../core/models/model';
import { AppFiles } from '../../core/platform/app-files';
import { SyncStore } from '../../core/store/sync-store';
import { TopicChildren } from '../topics';

/** A lecture as it was when its video was saved. */
export type SavedVideo = TopicChildren & { localurl: string };

/** Lists by the id of the learner: brothers and sisters share a phone. */
type VideoRecord = Record<string, SavedVideo[] | undefined>;

/** The name of its file. Whoever downloads the same lecture shares it. */
const fileOf = ({ localurl }: SavedVideo) => localurl.slice(localurl.lastIndexOf('/') + 1);

/** Which videos lie on the phone, and for whom. */
@Service()
export class SavedVideos {
  private readonly files = inject(AppFiles);
  private readonly store = inject(SyncStore);
  /** What is stored is the truth; this only tells that it has changed. */
  private readonly changes = signal(0);

  isEmpty(): boolean {
    return !Object.keys(this.read()).length;
  }

  /** Read in a template or in `computed`, it follows each change. */
  of(learner: Id | undefined): SavedVideo[] {
    return this.read()[String(learner)] ?? [];
  }

  add(learner: Id, video: SavedVideo): void {
    const others = this.of(learner).filter(({ id }) => String(id) !== String(video.id));
    this.write(learner, [...others, video]);
  }

  /** Deletes the file too, unless another learner has it as well. Where that fails, all stays as it was. */
  async remove(learner: Id, video: SavedVideo): Promise<void> {
    const isShared = Object.entries(this.read()).some(
      ([owner, videos]) =>
        owner !== String(learner) && videos?.some((other) => fileOf(other) === fileOf(video)),
    );
    if (!isShared) await this.files.delete(fileOf(video));
    this.write(
      learner,
      this.of(learner).filter(({ id }) => String(id) !== String(video.id)),
    );
  }

  isThere(video: SavedVideo): Promise<boolean> {
    return this.files.has(fileOf(video));
  }

  sourceOf(video: SavedVideo): Promise<string> {
    return this.files.sourceOf(fileOf(video));
  }

  /** Forgets the videos whose files are gone; tells whether there were some. */
  async dropMissing(learner: Id): Promise<boolean> {
    const videos = this.of(learner);
    const there = await Promise.all(videos.map((video) => this.isThere(video)));
    const missing = videos.filter((_, index) => !there[index]);
    for (const video of missing) await this.remove(learner, video);
    return missing.length > 0;
  }

  private read(): VideoRecord {
    this.changes();
    return JSON.parse(this.store.getItem('videos') ?? '{}') as VideoRecord;
  }

  private write(learner: Id, videos: SavedVideo[]): void {
    // Who has none left leaves no trace.
    const record = { ...this.read(), [learner]: videos.length ? videos : undefined };
    this.store.setItem('videos', JSON.stringify(record));
    this.changes.update((count) => count + 1);
  }
}
