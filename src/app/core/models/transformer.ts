type ServerRecord = object;

const isRecord = (value: unknown): value is ServerRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const camelCase = (name: string) =>
  name.replace(/_+(.?)/g, (_run, next: string) => next.toUpperCase());

/** Converts the field names of server records to camelCase. `Model` does this for you. */
export class Transformer {
  /** Converts nested records too, but leaves the members of lists as they are. */
  fromUnderscoreToCamelCase(record: ServerRecord): Record<string, unknown> {
    return Object.fromEntries(
      Object.entries(record).map(([name, value]: [string, unknown]) => [
        camelCase(name),
        isRecord(value) ? this.fromUnderscoreToCamelCase(value) : value,
      ]),
    );
  }
}
