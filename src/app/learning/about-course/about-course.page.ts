import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { documentTextOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { ServerMarkup } from '../../core/ui/server-markup';
import { VoblyAuthProvider } from '../../core/user/vobly-auth.provider';
import { LearningData } from '../contributions';
import { VoblycoursesProvider } from '../voblycourses.provider';

@Component({
  selector: 'page-about-course',
  imports: [EmptyState, IonCard, IonContent, LoadEnd, PageHeader, ServerMarkup, TranslatorPipe],
  template: `
    <page-header backTo="/tabs/learn" [heading]="'about_course.about_this_course' | translator" />
    <ion-content>
      @if (course.value(); as course) {
        @if (course.details?.description; as description) {
          <ion-card><server-markup [markup]="description" [base]="address" /></ion-card>
        } @else {
          <empty-state
            [message]="'about_course.no_description_has_been_added' | translator"
            [icon]="documentTextOutline"
          />
        }
      } @else {
        <load-end [of]="course" />
      }
    </ion-content>
  `,
  styles: `
    ion-card {
      padding: var(--space-m);
    }
  `,
})
export class AboutCoursePage {
  private readonly service = inject(VoblycoursesProvider);

  readonly documentTextOutline = documentTextOutline;
  readonly address = new URL(inject(VoblyAuthProvider).address, document.baseURI).href;
  private readonly courseid = pageState<{ id: Id }>('id').id;
  readonly course = load({
    stream: () =>
      this.service
        .getCourseInfoDetails(this.courseid)
        .pipe(map((reply) => new LearningData(reply))),
    forbidden: 'stay',
  });
}

const AboutCoursePageModule: Routes = [{ path: '', component: AboutCoursePage }];

export default AboutCoursePageModule;
