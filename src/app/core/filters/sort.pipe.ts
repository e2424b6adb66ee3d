import { Pipe, PipeTransform } from '@angular/core';

/**
 * Sorts a list by a field: `@for (row of rows | sort: 'desc' : 'id'; track row.id)`. In ascending order,
 * numbers come before texts. Rows with any other value are left out.
 */
@Pipe({ name: 'sort' })
export class SortPipe implements PipeTransform {
  transform<Item>(list: Item[], order = 'asc', field?: keyof Item): Item[] {
    const descending = order?.toLowerCase() === 'desc';
    if (!list || (!descending && order?.toLowerCase() !== 'asc')) return list;

    const valueOf = (item: Item): unknown => (field === undefined ? item : item?.[field]);
    const numbers = list.filter((item) => typeof valueOf(item) === 'number');
    const texts = list.filter((item) => typeof valueOf(item) === 'string');
    numbers.sort((a, b) => Number(valueOf(a)) - Number(valueOf(b)));
    texts.sort((a, b) => compare(valueOf(a) as string, valueOf(b) as string));

    const sorted = [...numbers, ...texts];
    return descending ? sorted.reverse() : sorted;
  }
}

const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);
