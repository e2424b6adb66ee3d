import { Component, computed, inject, input, output } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { thumbsDown, thumbsUp, trashOutline } from 'ionicons/icons';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { VoblyAuthProvider } from '../../core/user/vobly-auth.provider';
import { mayDelete, Post, VoteKind, voteKind } from '../contributions';

/** A post or a reply with its votes. Content inside the element comes after the votes. */
@Component({
  selector: 'vobly-post',
  imports: [IonBadge, IonButton, IonIcon, TranslatorPipe],
  templateUrl: './vobly-post.html',
  styleUrl: './vobly-post.css',
  host: { '(click)': 'readUnlessButton($event)' },
})
export class VoblyPostComponent {
  private readonly learner = inject(VoblyAuthProvider).learner;

  readonly post = input.required<Post>();
  /** The page has a request in flight. */
  readonly busy = input(false);
  readonly vote = output<VoteKind>();
  readonly delete = output();
  /** A tap outside the buttons. */
  readonly read = output();

  readonly icons = { trashOutline };
  readonly mayDelete = computed(() => mayDelete(this.learner, this.post()));
  readonly thumbs = [
    { kind: 'down', vote: -1, icon: thumbsDown, label: 'posts.vote_down' },
    { kind: 'up', vote: 1, icon: thumbsUp, label: 'posts.vote_up' },
  ] as const;

  readUnlessButton({ target }: Event): void {
    if (!(target as Element).closest('ion-button')) this.read.emit();
  }

  tap(thumb: 'up' | 'down'): void {
    this.vote.emit(voteKind(this.post().votes, thumb));
  }
}
