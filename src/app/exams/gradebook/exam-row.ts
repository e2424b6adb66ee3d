import { NgTemplateOutlet } from '@angular/common';
import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronForward } from 'ionicons/icons';
import { TranslatorPipe } from '../../core/texts/translator.pipe';

/**
 * A row in the gradebook's lists. If it has an action, the whole row is a button.
 * `<exam-row [facts]="[['gradebook.course.name', course.courseName], …]" action="…" (open)="…" />`
 */
@Component({
  selector: 'exam-row',
  imports: [IonIcon, NgTemplateOutlet, TranslatorPipe],
  template: `
    <ng-template #content>
      @let name = facts()[0];
      <span class="name">
        {{ name[0] | translator }}: <b>{{ name[1] }}</b>
      </span>
      @if (action(); as action) {
        <span class="action"
          >{{ action | translator }}<ion-icon [icon]="chevronForward" flipRtl
        /></span>
      }
      <span class="facts">
        @for (fact of facts().slice(1); track fact[0]) {
          @if (fact[1] !== undefined && fact[1] !== null) {
            <span>
              {{ fact[0] | translator }}: <b>{{ fact[1] }}</b>
            </span>
          }
        }
      </span>
    </ng-template>
    @if (action()) {
      <button type="button" [disabled]="disabled()" (click)="open.emit()">
        <ng-container [ngTemplateOutlet]="content" />
      </button>
    } @else {
      <div><ng-container [ngTemplateOutlet]="content" /></div>
    }
    <ng-content />
  `,
  host: { role: 'listitem' },
  styleUrl: './exam-row.css',
})
export class ExamRow {
  /** Text keys with their values. The first pair is the name of the row. Pairs without a value are hidden. */
  readonly facts = input.required<[string, string | number | null | undefined][]>();
  /** The text key of the action. */
  readonly action = input<string>();
  readonly disabled = input(false);
  readonly open = output();
  readonly chevronForward = chevronForward;
}
