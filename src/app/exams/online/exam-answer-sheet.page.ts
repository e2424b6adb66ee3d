import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { checkmarkCircle, chevronForward, closeCircle } from 'ionicons/icons';
import { map } from 'rxjs';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { assertSuccess, entriesIn } from '../../core/http/reply';
import { loadPages } from '../../core/lists/load-pages';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { LoadEnd } from '../../core/loading/load-end';
import { PageHeader } from '../../core/ui/page-header';
import { PagerComponent } from '../../core/ui/pager';
import { ServerMarkup } from '../../core/ui/server-markup';
import { ValueRows } from '../../core/ui/value-rows';
import { isRight, lettersOf, optionsOf, resultOf, scoreOf } from './answers';
import { OnlineExamProvider } from './online-exam.provider';

/** The answers of a student in an online exam, with the marks for each answer. */
@Component({
  selector: 'page-online-exam-answersheet',
  imports: [
    CustomDateFormatPipe,
    IonCard,
    IonContent,
    IonIcon,
    LoadEnd,
    PageHeader,
    PagerComponent,
    ServerMarkup,
    TranslatorPipe,
    ValueRows,
  ],
  templateUrl: './exam-answer-sheet.page.html',
  styleUrl: './exam-answer-sheet.page.css',
})
export class OnlineExamAnswersheetPage {
  private readonly provider = inject(OnlineExamProvider);
  private readonly examId = inject(ActivatedRoute).snapshot.params['examId'] as string;

  readonly sheet = loadPages({
    stream: (_, page) => this.provider.getAnswersheet(this.examId, page).pipe(map(assertSuccess)),
    forbidden: 'stay',
  });
  readonly icons = { checkmarkCircle, chevronForward, closeCircle };
  readonly entriesIn = entriesIn;
  readonly isRight = isRight;
  readonly lettersOf = lettersOf;
  readonly optionsOf = optionsOf;
  readonly resultOf = resultOf;
  readonly scoreOf = scoreOf;
}

const OnlineExamAnswersheetPageModule: Routes = [
  { path: '', component: OnlineExamAnswersheetPage },
];

export default OnlineExamAnswersheetPageModule;
