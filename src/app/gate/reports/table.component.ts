/*
 * Shows rows that the parent has loaded and sorts them in the browser, with no new request. The
 * parent owns the data: a page change goes out through `loadPage`, and the rows for it are
 * expected back through the inputs. The chosen sorting is kept here, and the row order, the arrows
 * and `aria-sort` are all derived from it.
 */
import { Component, computed, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { arrowDown, arrowUp } from 'ionicons/icons';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PagerComponent } from '../../core/ui/pager';
import { Column, Row, toggleSorting, Sorting, sortRows } from './report';

/** One page of a report. The number and the name stay visible. A tap on a column title sorts this page. */
@Component({
  selector: 'table-component',
  imports: [IonIcon, PagerComponent, TranslatorPipe],
  template: `
    <div class="sheet">
      <table>
        <thead>
          <tr>
            @for (column of columns(); track column) {
              @let order = orderOf(column);
              <th scope="col" [attr.aria-sort]="order">
                <button type="button" (click)="sortBy(column)">
                  {{ 'gate_reports.columns.' + column | translator }}
                  @if (order) {
                    <ion-icon
                      aria-hidden="true"
                      [icon]="order === 'ascending' ? arrowUp : arrowDown"
                    />
                  }
                </button>
              </th>
            }
          </tr>
        </thead>
        <tbody>
          @for (row of sorted(); track row.sNo) {
            <tr>
              @for (column of columns(); track column) {
                <td>
                  <bdi>{{ row[column] }}</bdi>
                </td>
              }
            </tr>
          }
        </tbody>
      </table>
    </div>
    @if (totalCount() > pageLimit()) {
      <qv-pager
        [size]="pageLimit()"
        [count]="totalCount()"
        [page]="page()"
        [busy]="busy()"
        (change)="loadPage.emit($event.page)"
      />
    }
  `,
  styleUrls: ['../../core/ui/table.css', './table.component.css'],
})
export class TableComponent {
  readonly rows = input.required<Row[]>();
  /** Another page is loading. */
  readonly busy = input(false);
  readonly columns = input.required<Column[]>();
  /** The number of rows on all pages. */
  readonly totalCount = input.required<number>();
  /**
   * The pager appears only if `totalCount` is greater than this. With a limit of 20, 20 rows show
   * no pager and 21 rows do.
   */
  readonly pageLimit = input.required<number>();
  readonly page = input.required<number>();
  readonly loadPage = output<number>();

  /**
   * Empty until the first tap, so the rows' first order is up to `sortRows` with no sorting. It is
   * not reset when `rows` changes, so the next page is sorted the same way.
   */
  private readonly sortings = signal<Sorting[]>([]);
  readonly sorted = computed(() => sortRows(this.rows(), this.sortings()));
  readonly arrowUp = arrowUp;
  readonly arrowDown = arrowDown;

  /**
   * For a column that isn't sorted, null removes the `aria-sort` attribute and hides the arrow.
   */
  orderOf(column: Column): 'ascending' | 'descending' | null {
    const sorting = this.sortings().find((item) => item.column === column);
    return sorting ? (sorting.descending ? 'descending' : 'ascending') : null;
  }

  sortBy(column: Column): void {
    // `toggleSorting` has to return a new array. A signal ignores an update that gives back the
    // same object, and the table would keep its order.
    this.sortings.update((sortings) => toggleSorting(column, sortings));
  }
}
