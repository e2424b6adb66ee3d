/*
 * Calls the functions that clean, judge and read server replies directly, without a running
 * server. Each table row pairs a reply with the expected result, so a new case is one more row. A
 * usable reply comes back as a value, a refused one as a thrown `Refusal`.
 */
import { HttpErrorResponse } from '@angular/common/http';
import {
  assertData,
  assertSuccessFlag,
  dropEmptyEntries,
  listOf,
  reasonsOf,
  Refusal,
} from './reply';

describe('a reply', () => {
  it('loses the empty entries in lists of records, but not in other lists', () => {
    // `students` and `marks` lose their null because records remain. `months` and `cells` keep
    // theirs: one number or text among the entries is enough.
    const reply = {
      students: [null, { id: 1, marks: [{ id: 2 }, null] }],
      months: [3, null, 5],
      cells: ['a', null, { id: 3 }],
      nothing: null,
    };
    dropEmptyEntries(reply);
    expect(reply).toEqual({
      students: [{ id: 1, marks: [{ id: 2 }] }],
      months: [3, null, 5],
      cells: ['a', null, { id: 3 }],
      nothing: null,
    });
    expect(listOf('students')({ students: [null] })).toEqual([]);
  });

  // The message of a `SyntaxError` is not enumerable, so `textsIn` finds nothing in it, and `text`
  // is not read at all.
  it.each<{ reply: unknown; reasons: string[] }>([
    { reply: { error: 'a' }, reasons: ['a'] },
    { reply: { error: ['a', 'b'] }, reasons: ['a', 'b'] },
    { reply: { error: null, description: 'a' }, reasons: ['a'] },
    { reply: { errors: { base: ['a'], title: ['b', 'c'] } }, reasons: ['a', 'b', 'c'] },
    { reply: { error: new SyntaxError('Unexpected token'), text: '<html>' }, reasons: [] },
    { reply: new TypeError('Failed to fetch'), reasons: [] },
    { reply: '<html>', reasons: [] },
    { reply: null, reasons: [] },
  ])('$reply has the reasons $reasons', ({ reply, reasons }) => {
    expect(reasonsOf(new HttpErrorResponse({ error: reply }))).toEqual(reasons);
  });

  it.each([
    { success: true, fails: false },
    { success: 1, fails: false },
    { success: '1', fails: false },
    { success: 0, fails: true },
    { success: undefined, fails: true },
  ])('with the success $success fails: $fails', ({ success, fails }) => {
    const check = expect(() => assertSuccessFlag({ success }));
    if (fails) check.toThrow(Refusal);
    else check.not.toThrow();
  });

  it.each([
    { reply: {}, albums: [] },
    { reply: { albums: null }, albums: [] },
    { reply: { success: true }, albums: [] },
    { reply: { success: false, albums: [7] }, albums: [7] },
    { reply: { success: false, albums: [] }, albums: [] },
    { reply: { success: false }, albums: undefined },
    { reply: { success: 0, albums: null }, albums: undefined },
  ])('$reply has the list $albums', ({ reply, albums }) => {
    // Wrapped in a function, so that `expect` can catch the refusal. An empty array is truthy, so
    // only `albums: undefined` stands for a refusal.
    const find = () => listOf('albums')(reply as { albums?: number[] });
    if (albums) expect(find()).toEqual(albums);
    else expect(find).toThrow(Refusal);
  });

  it('is no refusal if it contains a part of the data', () => {
    const reply = { success: false, phone: '123' };
    // `address` is missing, but one named field with a value is enough.
    expect(assertData('address', 'phone')(reply)).toBe(reply);
  });
});
