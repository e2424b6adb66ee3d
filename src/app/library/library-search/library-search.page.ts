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

/** Finds books in the school's catalogue, and tells whether they can be had. */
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
  private readonly typed = signal<Search>({ text: '', criterion: '' });
  readonly fields = form(this.typed);
  readonly complete = computed(() => !!this.typed().text && !!this.typed().criterion);
  /** What the list below was asked for, whatever stands in the fields by now. */
  private search = this.typed();
  readonly books = new PagedList(
    (page) =>
      this.service
        .searchBooks(this.search, page)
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
    if (!this.complete()) return;
    this.search = this.typed();
    this.books.restart();
    // The keyboard would cover what is found.
    (document.activeElement as HTMLElement | null)?.blur();
  }
}

const LibrarySearchPageModule: Routes = [{ path: '', component: LibrarySearchPage }];

export default LibrarySearchPageModule;
