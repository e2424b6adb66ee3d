import { Pipe, PipeTransform } from '@angular/core';

/**
 * Lists the fields of a record: `@for (field of form.schema | keyvalue; track field.key)`. Angular's pipe of
 * the same name sorts them, this one keeps their order.
 */
@Pipe({ name: 'keyvalue' })
export class KeyValuePipe implements PipeTransform {
  transform<Value>(
    record: Record<string, Value> | null | undefined,
  ): { key: string; value: Value }[] {
    return Object.entries(record ?? {}).map(([key, value]) => ({ key, value }));
  }
}
