import { Pipe, PipeTransform } from '@angular/core';

/** A record's members as a list, in the record's own order: the framework's filter of this name sorts them. */
@Pipe({ name: 'keyvalue' })
export class KeyValuePipe implements PipeTransform {
  transform<Value>(
    record: Record<string, Value> | null | undefined,
  ): { key: string; value: Value }[] {
    return Object.entries(record ?? {}).map(([key, value]) => ({ key, value }));
  }
}
