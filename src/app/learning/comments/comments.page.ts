import { Component, inject, linkedSignal, signal, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { add, chatbubblesOutline } from 'ionicons/icons';
import { map, Observable } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { CommonService } from '../../core/feedback/common.service';
import { MoreRows } from '../../core/lists/more-rows';
import { afterLostReply } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { onReentry } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { Submission } from '../../core/loading/submission';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { RowSkeletons } from '../../core/ui/row-skeletons';
import { VoblyPostComponent } from '../cards/vobly-post';
import { LearningData, Post, VoteKind } from '../contributions';
import { Posting, PostingPage } from '../posting/posting.page';
import { VoblycoursesProvider } from '../voblycourses.provider';

interface PageState {
  /** `index` is the id of the post in the previous page's list. */
  data: { postid: Id; courseid: Id; topicid: Id; index: Id };
}

/** A post with all its replies. */
@Component({
  selector: 'page-comments',
  imports: [
    EmptyState,
    IonCard,
    IonContent,
    IonFab,
    IonFabButton,
    IonIcon,
    IonRefresher,
    IonRefresherContent,
    LoadEnd,
    MoreRows,
    PageHeader,
    PostingPage,
    RenewalFailed,
    RowSkeletons,
    TranslatorPipe,
    VoblyPostComponent,
  ],
  templateUrl: './comments.page.html',
  styleUrls: ['../../core/ui/round-button.css', './comments.page.css'],
})
export class CommentsPage {
  private readonly service = inject(VoblycoursesProvider);
  private readonly common = inject(CommonService);
  private readonly header = viewChild.required(PageHeader);
  private readonly bus = inject(TopicBus);
  private readonly state = pageState<PageState>('data').data;
  private readonly ids = [this.state.courseid, this.state.topicid, this.state.postid] as const;

  readonly icons = { add, chatbubblesOutline };
  readonly submission = new Submission();
  readonly writing = signal<Posting | undefined>(undefined);
  readonly thread = load({
    stream: () =>
      this.service.getPostById(...this.ids).pipe(
        map((reply) => {
          const { post, comments } = new LearningData(reply);
          return { post, comments: comments ?? [] };
        }),
      ),
    forbidden: 'stay',
  });
  /** The user may have sent a reply since the thread was loaded. */
  readonly mayHaveReplied = linkedSignal({ source: this.thread.value, computation: () => false });

  constructor() {
    // A reply or a deletion may be stored after the user has left the panel.
    onReentry(() => this.thread.reload({ afterSending: true }));
  }

  /** Updates the post in the previous page's list. */
  ionViewWillLeave(): void {
    this.bus.publish('newdata', this.state.index);
  }

  postVote(type: VoteKind): void {
    this.change(this.service.postVote(...this.ids, { type }));
  }

  vote({ id }: Post, type: VoteKind): void {
    this.change(this.service.commentVote(...this.ids, id, { type }));
  }

  async deletePost(): Promise<void> {
    if (await this.confirmDeletion('posts.delete_post'))
      this.submission
        .send(this.service.deletePost(...this.ids), { loader: 'loading' })
        .subscribe(() => {
          this.bus.publish('post:deleted', this.state.index);
          void this.header().close();
        });
  }

  async deleteComment({ id }: Post): Promise<void> {
    if (await this.confirmDeletion('posts.delete_comment'))
      this.change(this.service.deleteComment(...this.ids, id), 'loading');
  }

  reply(): void {
    const { courseid, topicid, postid } = this.state;
    this.writing.set({ type: 'New Reply', courseid, topicid, postid });
  }

  private confirmDeletion(header: string): Promise<boolean> {
    return this.common.confirm({
      header,
      message: 'comments.do_you_want_to_delete',
      confirm: 'comments.yes',
      cancel: 'comments.cancel',
    });
  }

  private change(request: Observable<unknown>, loader?: string): void {
    const reload = () => this.thread.reload({ afterSending: true });
    this.submission.send(request.pipe(afterLostReply(reload)), { loader }).subscribe(reload);
  }
}

const CommentsPageModule: Routes = [{ path: '', component: CommentsPage }];

export default CommentsPageModule;
