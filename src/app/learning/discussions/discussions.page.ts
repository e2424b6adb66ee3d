import { Component, computed, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { add, documentTextOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { load } from '../../core/loading/load';
import { Id, sameId } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { LoadEnd } from '../../core/loading/load-end';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { ContributionType, LectureContributions } from '../cards/lecture-contributions';
import { CourseDetails, stepsOf } from '../topics';
import { VoblycoursesProvider } from '../voblycourses.provider';

interface PageState {
  /** `topicid` is the id of the course, `childid` that of the lecture. */
  data: { topicid: Id; type: ContributionType; childid?: Id };
}

const TITLES = {
  posts: 'discussions.discussions',
  note: 'discussions.notes',
  upload: 'discussions.resources',
};

/** The posts, notes or files of the lecture that the user chooses. */
@Component({
  selector: 'page-discussions',
  imports: [
    EmptyState,
    IonContent,
    IonFab,
    IonFabButton,
    IonIcon,
    IonSelect,
    IonSelectOption,
    IonToolbar,
    LectureContributions,
    LoadEnd,
    PageHeader,
    TranslatorPipe,
  ],
  templateUrl: './discussions.page.html',
  styleUrl: '../../core/ui/round-button.css',
})
export class DiscussionsPage {
  private readonly service = inject(VoblycoursesProvider);
  private readonly state = pageState<PageState>('data').data;

  readonly icons = { add, documentTextOutline };
  readonly type = this.state.type;
  readonly title = TITLES[this.type];
  readonly lectureId = signal(this.state.childid);

  readonly topics = load({
    stream: () =>
      this.service
        .getCourseDetails(this.state.topicid)
        .pipe(map((reply) => new CourseDetails(reply ?? undefined).topics ?? [])),
    forbidden: 'stay',
  });
  readonly lectures = computed(() =>
    (this.topics.value() ?? []).flatMap(stepsOf).map(({ lecture }) => lecture),
  );
  /** The lecture's own course, because a course can contain lectures of another one. */
  readonly courseId = computed(
    () =>
      this.lectures().find(({ id }) => sameId(id, this.lectureId()))?.courseId ??
      this.state.topicid,
  );
}

const DiscussionsPageModule: Routes = [{ path: '', component: DiscussionsPage }];

export default DiscussionsPageModule;
