import { inject, Service, signal } from '@angular/core';
import { Id, sameId } from '../../core/models/model';
import { AppFiles } from '../../core/platform/app-files';
import { SyncStore } from '../../core/store/sync-store';
import { TopicChildren } from '../topics';

/** A lecture as it was when its video was saved, and the address of its learning service. */
export type SavedVideo = TopicChildren & { localurl: string; service?: string };

/**
 * The videos of each learner, because brothers and sisters may share a phone. The key is the learner's id.
 * Learners of two services can have the same id.
 */
type VideoRecord = Record<string, SavedVideo[] | undefined>;

/** The name of the video's file. Learners who save the same lecture share the file. */
const fileOf = ({ localurl }: SavedVideo) => localurl.slice(localurl.lastIndexOf('/') + 1);

/** The saved videos on this phone, and the learners who saved them. */
@Service()
export class SavedVideos {
  private readonly files = inject(AppFiles);
  private readonly store = inject(SyncStore);
  /** Counts the changes, so that pages update. The videos themselves are only in the store. */
  private readonly changes = signal(0);

  /** The address of the current learning service. Empty after a change of account, until the courses load. */
  get service(): string {
    return this.store.getItem('vobly_learn_url') ?? '';
  }

  isEmpty(): boolean {
    return !Object.keys(this.read()).length;
  }

  /** The learner's videos from the current service. In a template or `computed`, the list updates itself. */
  of(learner: Id | undefined): SavedVideo[] {
    return (this.read()[String(learner)] ?? []).filter(({ service }) => service === this.service);
  }

  /** The file name for a video. It contains the service, because two services can use the same ids. */
  nameFor({ id }: TopicChildren): string {
    return `${this.service.replace(/^https?:/, '').replace(/\W+/g, '_')}${id}.mp4`;
  }

  /** Replaces an older copy. The video needs its `service`, which may no longer be the current one. */
  add(learner: Id, video: SavedVideo): void {
    this.write(learner, [...this.without(learner, video), video]);
  }

  /** Also deletes the file, unless another learner uses it. If that fails, nothing changes. */
  async remove(learner: Id, video: SavedVideo): Promise<void> {
    const sharing = Object.values(this.read())
      .flatMap((videos) => videos ?? [])
      .filter((other) => fileOf(other) === fileOf(video));
    if (sharing.length < 2) await this.files.delete(fileOf(video));
    this.write(learner, this.without(learner, video));
  }

  hasFile(video: SavedVideo): Promise<boolean> {
    return this.files.has(fileOf(video));
  }

  sourceOf(video: SavedVideo): Promise<string> {
    return this.files.sourceOf(fileOf(video));
  }

  /** Removes the videos whose files no longer exist. Returns whether there were any. */
  async dropMissing(learner: Id): Promise<boolean> {
    const videos = this.of(learner);
    const fileExists = await Promise.all(videos.map((video) => this.hasFile(video)));
    const missing = videos.filter((_, index) => !fileExists[index]);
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
    // Old entries have no `service`. They belong to the current one.
    if (service && unnamed.length) {
      for (const video of unnamed) video.service = service;
      this.store.setItem('videos', JSON.stringify(record));
    }
    return record;
  }

  /** All other videos of the learner, from all services. */
  private without(learner: Id, video: SavedVideo): SavedVideo[] {
    return (this.read()[String(learner)] ?? []).filter(
      ({ id, service }) => !sameId(id, video.id) || service !== video.service,
    );
  }

  private write(learner: Id, videos: SavedVideo[]): void {
    // Learners without videos have no entry: see `isEmpty`.
    const changed = { ...this.read(), [learner]: videos.length ? videos : undefined };
    this.store.setItem('videos', JSON.stringify(changed));
    this.changes.update((count) => count + 1);
  }
}
