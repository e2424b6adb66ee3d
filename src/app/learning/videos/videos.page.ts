import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { downloadOutline, playCircleOutline, trashOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { Failures } from '../../core/loading/failures.service';
import { load } from '../../core/loading/load';
import { Courses } from '../../core/models/learning';
import { Id, sameId } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { VoblyAuthProvider } from '../../core/user/vobly-auth.provider';
import { courseKind } from '../topics';
import { VoblycoursesProvider } from '../voblycourses.provider';
import { SavedVideo, SavedVideos } from './saved-videos';

/** The learner's saved videos. They play without a connection. */
@Component({
  selector: 'page-videos',
  imports: [
    EmptyState,
    IonButton,
    IonCard,
    IonContent,
    IonIcon,
    IonSelect,
    IonSelectOption,
    IonToolbar,
    PageHeader,
    TranslatorPipe,
  ],
  templateUrl: './videos.page.html',
  styleUrl: './videos.page.css',
})
export class VideosPage {
  private readonly saved = inject(SavedVideos);
  private readonly service = inject(VoblycoursesProvider);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly header = viewChild.required(PageHeader);
  private readonly learner = inject(VoblyAuthProvider).learner;

  readonly icons = { downloadOutline, playCircleOutline, trashOutline };
  private readonly allVideos = computed(() => this.saved.of(this.learner?.id));

  /** Only for the names in the filter. Without a connection, there is no filter. */
  private readonly courseList = load({
    stream: () =>
      this.service
        .getCourses(courseKind(this.learner))
        .pipe(map((reply) => new Courses(reply ?? undefined).courses ?? [])),
    forbidden: 'stay',
    toast: null,
  });
  readonly courses = computed(() =>
    (this.courseList.value() ?? []).filter(({ id }) =>
      this.allVideos().some(({ courseId }) => sameId(courseId, id)),
    ),
  );
  /** Undefined for the videos of all courses. */
  readonly course = signal<Id | undefined>(undefined);
  readonly videos = computed(() => {
    const course = this.course();
    return this.allVideos().filter(
      ({ courseId }) => course === undefined || sameId(courseId, course),
    );
  });
  readonly videoUrl = signal<string | undefined>(undefined);

  constructor() {
    if (this.learner)
      void this.saved
        .dropMissing(this.learner.id)
        .then((wereMissing) => wereMissing && this.leaveIfEmpty());
  }

  change(course: Id | undefined): void {
    this.videoUrl.set(undefined);
    this.course.set(course);
  }

  async play(video: SavedVideo): Promise<void> {
    this.videoUrl.set(await this.saved.sourceOf(video));
  }

  /** In WebKit for Linux, `autoplay` loads a video from a blob, but doesn't start it. */
  start({ target }: Event): void {
    // If the phone refuses, the learner can still tap the video's own button.
    (target as HTMLVideoElement).play().catch(() => undefined);
  }

  async delete(video: SavedVideo): Promise<void> {
    const confirmed = await this.common.confirm({
      header: 'videos.confirm',
      message: 'videos.do_you_want_to_delete_this_video',
      confirm: 'videos.delete',
      cancel: 'videos.cancel',
    });
    if (!confirmed) return;
    this.change(undefined);
    try {
      await this.saved.remove(this.learner!.id, video);
      this.leaveIfEmpty();
    } catch (error) {
      this.failures.show(error);
    }
  }

  private leaveIfEmpty(): void {
    if (!this.allVideos().length) void this.header().close();
  }
}

const VideosPageModule: Routes = [{ path: '', component: VideosPage }];

export default VideosPageModule;
