import { Component, inject, signal, viewChild } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { debounceTime, map } from 'rxjs';
import { listOf, Refusal } from '../../core/http/reply';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { MultiSchoolService } from '../../core/school/multi-school.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { SchoolLogo } from '../../core/ui/school-logo';
import { SearchField } from '../../core/ui/search-field';
import { SchoolChoice } from '../school-choice';

/** Finds a school in the directory by its name or address, while the user types. */
@Component({
  selector: 'page-school-search',
  imports: [
    EmptyState,
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    IonToolbar,
    LoadEnd,
    MoreRows,
    PageHeader,
    SchoolLogo,
    SearchField,
    TranslatorPipe,
  ],
  templateUrl: './school-search.page.html',
  styles: `
    ion-item img {
      width: 56px;
      height: 56px;
      object-fit: contain;
      margin-block: var(--space-s);
    }
    /* In large letters, the words of a name stay whole. */
    h2 {
      font-size: min(var(--text-m), 7vw);
    }
  `,
})
export class SchoolSearchPage {
  private readonly directory = inject(MultiSchoolService);
  private readonly field = viewChild.required(SearchField);
  readonly choice = inject(SchoolChoice);

  readonly typed = signal('');
  private readonly text = toSignal(
    toObservable(this.typed).pipe(
      debounceTime(400),
      map((text) => text.trim()),
    ),
    { initialValue: '' },
  );
  readonly schools = load({
    params: () => (isSearchable(this.text()) ? this.text() : undefined),
    stream: (text) =>
      this.directory.getSchools(text).pipe(
        map((reply) => {
          if (reply.ok === false) throw new Refusal(reply);
          return listOf('schools')(reply);
        }),
      ),
    // There is no school yet whose landing page could be opened.
    forbidden: 'stay',
  });

  ionViewDidEnter(): void {
    void this.field().setFocus();
  }
}

const isSearchable = (text: string) => text.length >= 3 && !/^_+$/.test(text);

const SchoolSearchPageModule: Routes = [{ path: '', component: SchoolSearchPage }];

export default SchoolSearchPageModule;
