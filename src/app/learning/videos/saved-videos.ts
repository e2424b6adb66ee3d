import { inject, Service, signal } from '@angular/core';
import { Id, sameId } from '../../core/models/model';
import { AppFiles } from '../../core/platform/app-files';
import { SyncStore } from '../../core/store/sync-store';
import { TopicChildren } from '../topics';

/** A lecture as it was when its video was saved, and the address of the service that it belongs to. */
export type SavedVideo = TopicChildren & { localurl: string; service?: string };

/** Lists by the id of the learner: brothers and sisters share a phone. Two services may count alike. */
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

  private get service(): string {
    return this.store.getItem('vobly_learn_url') ?? '';
  }

  isEmpty(): boolean {
    return !Object.keys(this.read()).length;
  }

  /** Those of the service in use. Read in a template or in `computed`, it follows each change. */
  of(learner: Id | undefined): SavedVideo[] {
    return (this.read()[String(learner)] ?? []).filter(({ service }) => service === this.service);
  }

  /** The name for its file, which no lecture of another service has. */
  nameFor({ id }: TopicChildren): string {
    return `${this.service.replace(/^https?:/, '').replace(/\W+/g, '_')}${id}.mp4`;
  }

  add(learner: Id, video: SavedVideo): void {
    const others = this.of(learner).filter(({ id }) => !sameId(id, video.id));
    this.write(learner, [...others, { ...video, service: this.service }]);
  }

  /** Deletes the file too, unless another learner has it as well. Where that fails, all stays as it was. */
  async remove(learner: Id, video: SavedVideo): Promise<void> {
    const sharing = Object.values(this.read())
      .flatMap((videos) => videos ?? [])
      .filter((other) => fileOf(other) === fileOf(video));
    if (sharing.length < 2) await this.files.delete(fileOf(video));
    this.write(
      learner,
      this.of(learner).filter(({ id }) => !sameId(id, video.id)),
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
    const record = JSON.parse(this.store.getItem('videos') ?? '{}') as VideoRecord;
    const { service } = this;
    const unnamed = Object.values(record).flatMap((videos) =>
      (videos ?? []).filter((video) => video.service === undefined),
    );
    // Saved before there could be two services: they belong to the one in use now.
    if (service && unnamed.length) {
      for (const video of unnamed) video.service = service;
      this.store.setItem('videos', JSON.stringify(record));
    }
    return record;
  }

  private write(learner: Id, videos: SavedVideo[]): void {
    const record = this.read();
    const all = [
      ...(record[String(learner)] ?? []).filter(({ service }) => service !== this.service),
      ...videos,
    ];
    // Who has none left leaves no trace.
    const changed = { ...record, [learner]: all.length ? all : undefined };
    this.store.setItem('videos', JSON.stringify(changed));
    this.changes.update((count) => count + 1);
  }
}
