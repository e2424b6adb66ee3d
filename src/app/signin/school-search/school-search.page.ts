/*
 * Turns what the user types into a directory query and loads the matching schools. The text passes
 * from `typed` through a pause and a trim into `query`, and each new searchable `query` gives
 * `schools` new parameters. The shared `choice` opens a school, so this page needs no navigation
 * code of its own.
 */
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

/** Searches the directory for schools while the user types a name or an address. */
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
    /* Limits the size of large texts, so that each word of a name fits. */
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
  /**
   * Waits until the text has not changed for 400 ms, so quick typing causes one request instead of
   * one for each letter. "abc" and "abc " give the same trimmed query, and an equal value doesn't
   * notify the signal's readers. The initial value is needed because `isSearchable` reads the
   * length before the first text arrives.
   */
  private readonly query = toSignal(
    toObservable(this.typed).pipe(
      debounceTime(400),
      map((text) => text.trim()),
    ),
    { initialValue: '' },
  );
  readonly schools = load({
    params: () => (isSearchable(this.query()) ? this.query() : undefined),
    stream: (query) =>
      this.directory.getSchools(query).pipe(
        map((reply) => {
          // A refusal can arrive as a normal reply with `ok: false`. Throwing turns it into an
          // error of the stream, so that it isn't read as a list of schools.
          if (reply.ok === false) throw new Refusal(reply);
          return listOf('schools')(reply);
        }),
      ),
    // By default, a refused request (403) opens the school's landing page, but there is no school yet.
    forbidden: 'stay',
  });

  /**
   * Ionic calls this after the page transition, when the view exists. The required `viewChild`
   * would throw if it were read before that.
   */
  ionViewDidEnter(): void {
    void this.field().setFocus();
  }
}

/**
 * Needs three characters, and at least one that isn't an underscore: "ab" and "___" are refused,
 * "a__" is accepted. Spaces at the ends don't count, because the query is trimmed already.
 */
const isSearchable = (query: string) => query.length >= 3 && !/^_+$/.test(query);

const SchoolSearchPageModule: Routes = [{ path: '', component: SchoolSearchPage }];

export default SchoolSearchPageModule;
