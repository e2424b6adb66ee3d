import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../core/http/reply';
import { AppSettings } from '../core/settings/app-settings';

/** The lists of books that belong to the user. */
export type BookType = 'borrowed' | 'returned' | 'overdue';
type BookList = `${BookType}_books`;

export interface Search {
  text: string;
  criterion: '' | 'title' | 'author' | 'book_number';
}

/** Loads the user's books and the catalogue of the school. The server identifies the user by the token. */
@Service()
export class LibraryService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api/libraries`;

  getLibrary(): Observable<{ statistics?: object }> {
    return this.http.get<{ statistics?: object }>(this.url);
  }

  /** `type` is also the name of the list in the reply. */
  loadBooks(type: BookList, page: number): Observable<Reply & Partial<Record<BookList, object[]>>> {
    return this.http.get<Reply & Partial<Record<BookList, object[]>>>(`${this.url}/${type}`, {
      params: { page },
    });
  }

  searchBooks(
    { text, criterion }: Search,
    page: number,
  ): Observable<Reply & { books?: object[] | null }> {
    return this.http.get<Reply & { books?: object[] | null }>(`${this.url}/search_books/`, {
      params: { search_by: criterion, search_text: text, page },
    });
  }
}
