import {
  Component,
  computed,
  effect,
  inject,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { NavController } from '@ionic/angular/nav-controller';
import {
  bookmarkOutline,
  checkmarkCircle,
  chevronDown,
  chevronUp,
  downloadOutline,
  ellipse,
} from 'ionicons/icons';
import { map, switchMap } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { onReentry } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { Course } from '../../core/models/learning';
import { Id, sameId } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { SchoolLogo } from '../../core/ui/school-logo';
import { VoblyAuthProvider } from '../../core/user/vobly-auth.provider';
import {
  calculatepercentage,
  CourseConfig,
  CourseDetails,
  hasVideo,
  isCompleted,
  isSameVideo,
  nextStep,
  Step,
  stepsOf,
  TopicChildren,
  Topics,
} from '../topics';
import { SavedVideos } from '../videos/saved-videos';
import { VideoDownloads } from '../videos/video-downloads';
import { VoblycoursesProvider } from '../voblycourses.provider';

/** A course with its topics, where the learner goes on, and the ways to all that belongs to it. */
@Component({
  selector: 'page-course-detail',
  imports: [
    EmptyState,
    IonButton,
    IonCard,
    IonContent,
    IonIcon,
    IonSegment,
    IonSegmentButton,
    LoadEnd,
    MoreRows,
    PageHeader,
    RenewalFailed,
    SchoolLogo,
    TranslatorPipe,
  ],
  templateUrl: './course-detail.page.html',
  styleUrl: './course-detail.page.css',
})
export class CourseDetailPage {
  private readonly service = inject(VoblycoursesProvider);
  private readonly navigation = inject(NavController);
  private readonly common = inject(CommonService);
  private readonly videos = inject(SavedVideos);
  private readonly downloads = inject(VideoDownloads);
  private readonly learner = inject(VoblyAuthProvider).learner;
  private readonly isInstructor = this.learner?.role === 'Instructor';

  readonly icons = {
    bookmarkOutline,
    checkmarkCircle,
    chevronDown,
    chevronUp,
    downloadOutline,
    ellipse,
  };
  readonly hasVideo = hasVideo;
  readonly stepsOf = stepsOf;
  readonly isCompleted = isCompleted;
  readonly course = pageState<{ data: Course }>('data').data;

  readonly details = load({
    stream: () =>
      this.service.getCourseConfig(this.course.id).pipe(
        map((reply) => new CourseConfig(reply ?? undefined).course),
        switchMap((config) =>
          this.service.getCourseDetails(this.course.id).pipe(
            map((reply) => ({
              config,
              topics: new CourseDetails(reply ?? undefined).topics ?? [],
            })),
          ),
        ),
      ),
    forbidden: 'stay',
    // The page says so itself, also to who comes back from a lecture.
    toast: null,
  });
  readonly topics = computed(() => this.details.value()?.topics ?? []);
  readonly showsMarks = computed(() => {
    const config = this.details.value()?.config;
    return config?.progressTracking === 'enable' && config.configuration?.type === 'progressive';
  });

  readonly next = computed(() => (this.isInstructor ? undefined : nextStep(this.topics())));
  /** Who has begun goes on, also after he has taken his marks back. */
  readonly hasBegun = linkedSignal<Step[], boolean>({
    source: () => this.topics().flatMap(stepsOf),
    computation: (steps, before) =>
      !!before?.value || steps.some(({ lecture }) => isCompleted(lecture)),
  });
  /** At first the topic where there is something to do; from then on, the user's own choice. */
  readonly open = linkedSignal<Topics[] | undefined, ReadonlySet<Id> | undefined>({
    source: () => this.details.value()?.topics,
    computation: (topics, before) =>
      before?.value ??
      (topics &&
        new Set(
          topics
            .filter((topic) => calculatepercentage(topic) < 100)
            .slice(0, 1)
            .map(({ id }) => id),
        )),
  });

  /** The lectures whose videos are on the phone, and still the ones of the course. */
  readonly savedIds = computed(() => {
    const saved = this.videos.of(this.learner?.id);
    const isSaved = ({ lecture }: Step) => saved.some((video) => isSameVideo(lecture, video));
    return new Set(
      this.topics()
        .flatMap(stepsOf)
        .filter(isSaved)
        .map(({ lecture }) => lecture.id),
    );
  });
  readonly download = computed(() => {
    const running = this.downloads.running();
    return running?.learner === this.learner?.id ? running : undefined;
  });

  readonly choosing = signal(false);

  constructor() {
    effect(() => {
      const topics = this.details.value()?.topics;
      if (topics) untracked(() => void this.deleteOldVideos(topics));
    });
    // What was marked meanwhile is to be seen.
    onReentry(() => this.details.reload());
  }

  toggle(id: Id): void {
    this.open.update((open) => {
      const others = new Set(open);
      if (!others.delete(id)) others.add(id);
      return others;
    });
  }

  read({ topicid, childid, subchildid }: Step): void {
    this.openPage('reader', {
      data: { course: this.course, coursetopic: this.topics(), topicid, childid, subchildid },
    });
  }

  save(lecture: TopicChildren): void {
    if (this.learner) void this.downloads.download(this.learner.id, this.course.id, lecture);
  }

  async showMore(): Promise<void> {
    this.choosing.set(true);
    const open = await this.common.offer({ options: this.ways(), cancel: 'course_detail.cancel' });
    this.choosing.set(false);
    open?.();
  }

  /** The service has newer ones. What can't be deleted now is tried again with the next load. */
  private async deleteOldVideos(topics: Topics[]): Promise<void> {
    const lectures = topics.flatMap(stepsOf).map(({ lecture }) => lecture);
    for (const video of this.videos.of(this.learner?.id)) {
      const lecture = lectures.find(({ id }) => sameId(id, video.id));
      if (lecture && !isSameVideo(lecture, video))
        await this.videos.remove(this.learner!.id, video).catch(() => undefined);
    }
  }

  private openVideos(): void {
    if (this.videos.isEmpty())
      void this.common.presentToast('course_detail.no_videos_have_been_downloaded_yet', 2000);
    else this.openPage('videos', {});
  }

  private ways(): { name: string; value: () => void }[] {
    const { id } = this.course;
    const about = {
      name: 'course_detail.about_this_lecture',
      value: () => this.openPage('about-course', { id }),
    };
    if (!this.topics().length) return [about];
    const wayTo = (name: string, type: string) => ({
      name,
      value: () => this.openPage('discussions', { data: { topicid: id, type } }),
    });
    const isDiscussed = this.details.value()?.config?.configuration?.discussion === 'enable';
    return [
      about,
      wayTo('course_detail.lectures_notes', 'note'),
      ...(isDiscussed ? [wayTo('course_detail.lectures_discussion', 'posts')] : []),
      wayTo('course_detail.lectures_resources', 'upload'),
      ...(this.isInstructor
        ? []
        : [{ name: 'course_detail.downloads', value: () => this.openVideos() }]),
    ];
  }

  private openPage(page: string, state: object): void {
    void this.navigation.navigateForward(`/tabs/learn/${page}`, { state });
  }
}

const CourseDetailPageModule: Routes = [{ path: '', component: CourseDetailPage }];

export default CourseDetailPageModule;
