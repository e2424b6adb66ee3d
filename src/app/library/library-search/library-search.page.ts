import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { bookOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { ListEnd } from '../../core/loading/list-end';
import { PagedList } from '../../core/lists/paged-list';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';
import { SendButton } from '../../core/loading/send-button';
import { ValueRows } from '../../core/ui/value-rows';
import { LibrarySearchBook } from '../books';
import { LibraryService, Search } from '../library.service';

/** Searches the catalogue of the library. The results say whether a book is available. */
@Component({
  selector: 'app-library-search',
  imports: [
    FormField,
    IonContent,
    IonInput,
    IonSelect,
    IonSelectOption,
    ListEnd,
    PageHeader,
    SendButton,
    TranslatorPipe,
    ValueRows,
  ],
  templateUrl: './library-search.page.html',
  styleUrls: ['../book-list.css', './library-search.page.css'],
})
export class LibrarySearchPage {
  private readonly service = inject(LibraryService);
  private readonly textField = viewChild.required<IonInput>('text');

  readonly bookOutline = bookOutline;
  private readonly typedSearch = signal<Search>({ text: '', criterion: '' });
  readonly fields = form(this.typedSearch);
  readonly isComplete = computed(() => !!this.typedSearch().text && !!this.typedSearch().criterion);
  /** The search for the current results. The text in the fields may be different by now. */
  private submittedSearch = this.typedSearch();
  readonly books = new PagedList(
    (page) =>
      this.service
        .searchBooks(this.submittedSearch, page)
        .pipe(
          map(({ success, books }) =>
            (success === true ? (books ?? []) : []).map((book) => new LibrarySearchBook(book)),
          ),
        ),
    { endless: true, forbidden: 'stay' },
  );

  ionViewDidEnter(): void {
    void this.textField().setFocus();
  }

  searchBook(): void {
    if (!this.isComplete()) return;
    this.submittedSearch = this.typedSearch();
    this.books.restart();
    // Closes the keyboard, because it would cover the results.
    (document.activeElement as HTMLElement | null)?.blur();
  }
}

const LibrarySearchPageModule: Routes = [{ path: '', component: LibrarySearchPage }];

export default LibrarySearchPageModule;
