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

/** A course with its topics and lectures, and a menu for its notes, discussions, files and videos. */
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
    // The page itself shows the failure, also after the learner returns from a lecture.
    toast: null,
  });
  readonly topics = computed(() => this.details.value()?.topics ?? []);
  readonly showsMarks = computed(() => {
    const config = this.details.value()?.config;
    return config?.progressTracking === 'enable' && config.configuration?.type === 'progressive';
  });

  readonly next = computed(() => (this.isInstructor ? undefined : nextStep(this.topics())));
  /** Stays true, even if the learner marks all lectures as not completed again. */
  readonly hasBegun = linkedSignal<Step[], boolean>({
    source: () => this.topics().flatMap(stepsOf),
    computation: (steps, before) =>
      !!before?.value || steps.some(({ lecture }) => isCompleted(lecture)),
  });
  /** At first, the first topic that is not completed. After that, the user's choice. */
  readonly expandedTopics = linkedSignal<Topics[] | undefined, ReadonlySet<Id> | undefined>({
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

  /** The lectures whose videos are saved and up to date. */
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

  readonly isMenuOpen = signal(false);

  constructor() {
    effect(() => {
      const topics = this.details.value()?.topics;
      if (topics) untracked(() => void this.deleteOldVideos(topics));
    });
    // The learner may have marked lectures in the reader.
    onReentry(() => this.details.reload());
  }

  toggle(id: Id): void {
    this.expandedTopics.update((before) => {
      const expanded = new Set(before);
      if (!expanded.delete(id)) expanded.add(id);
      return expanded;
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
    this.isMenuOpen.set(true);
    const open = await this.common.offer({
      options: this.menuOptions(),
      cancel: 'course_detail.cancel',
    });
    this.isMenuOpen.set(false);
    open?.();
  }

  /** Deletes the videos that the service has replaced. If that fails, the next load tries again. */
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

  private menuOptions(): { name: string; value: () => void }[] {
    const { id } = this.course;
    const about = {
      name: 'course_detail.about_this_lecture',
      value: () => this.openPage('about-course', { id }),
    };
    if (!this.topics().length) return [about];
    const optionFor = (name: string, type: string) => ({
      name,
      value: () => this.openPage('discussions', { data: { topicid: id, type } }),
    });
    const isDiscussed = this.details.value()?.config?.configuration?.discussion === 'enable';
    return [
      about,
      optionFor('course_detail.lectures_notes', 'note'),
      ...(isDiscussed ? [optionFor('course_detail.lectures_discussion', 'posts')] : []),
      optionFor('course_detail.lectures_resources', 'upload'),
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
