import { Component, computed, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { LumoraLink } from '../../core/partner/lumora-link';
import { TodoReply } from '../../core/partner/lumora.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';

/** Links to the partner's learning service. Students also see how many tasks they have there. */
@Component({
  selector: 'partner-cards',
  imports: [IonItem, IonLabel, IonList, LumoraLink, TranslatorPipe],
  template: `
    @if (isEmployee()) {
      <div class="links">
        @for (link of links; track link.urlPath) {
          <button [lumora-link]="{ Action: 'tWebView', urlPath: link.urlPath }">
            <img [src]="'assets/icon/lumora/' + link.icon + '.svg'" alt="" />
            {{ link.name | translator }}
          </button>
        }
      </div>
    } @else {
      <ion-list [inset]="true">
        <ion-item>
          <img slot="start" src="assets/icon/lumora/todo.svg" alt="" />
          <ion-label>{{ 'home.todo' | translator }}</ion-label>
        </ion-item>
        @for (task of tasks(); track task.name) {
          <ion-item button class="task" [lumora-link]="{ Action: task.Action }">
            <ion-label>{{ task.name | translator }}</ion-label>
            <b slot="end">{{ task.count }}</b>
          </ion-item>
        }
        <ion-item button [lumora-link]="{ Action: 'landingpage' }">
          <img slot="start" src="assets/icon/lumora/content.svg" alt="" />
          <ion-label>{{ 'home.content' | translator }}</ion-label>
        </ion-item>
      </ion-list>
    }
  `,
  styles: `
    .task {
      --min-height: var(--touch);
    }
    .links {
      display: flex;
      flex-wrap: wrap;
      gap: 12px;
      padding: var(--space-s) var(--space-m);
    }
    button {
      /* Each button is at least as wide as its longest word. */
      flex: 1 1 4rem;
      display: grid;
      justify-items: center;
      gap: var(--space-s);
      padding: 12px var(--space-xs);
      border-radius: var(--radius);
      font-size: var(--text-s);
      font-weight: 600;
      line-height: 1.3;
      color: var(--ink);
      background: var(--surface);
      box-shadow: var(--shadow);
    }
    button img {
      width: 40px;
      height: 40px;
    }
  `,
})
export class PartnerCards {
  readonly isEmployee = input.required<boolean>();
  readonly todo = input<TodoReply['data']>();

  readonly links = [
    { name: 'home.content', icon: 'content', urlPath: '/v1/teacherapp_v1/content' },
    { name: 'home.assessments', icon: 'quizzes', urlPath: '/v1/teacherapp_v1/tests' },
    { name: 'home.assignments', icon: 'assignments', urlPath: '/v1/teacherapp_v1/assignments' },
  ];

  readonly tasks = computed(() => {
    const todo = this.todo();
    if (!todo) return [];
    const tasks = [
      { name: 'home.assessments', Action: 'test', count: todo.ScheduledTest?.length ?? 0 },
      { name: 'home.assignments', Action: 'assignments', count: todo.Assignments?.length ?? 0 },
      { name: 'home.meetings', Action: 'sessions', count: todo.Meetings?.length ?? 0 },
    ];
    return tasks.some(({ count }) => count)
      ? tasks
      : [{ name: 'home.no_tasks', Action: 'myschool', count: '' }];
  });
}
