/*
 * Checks two rules of the forms: a value counts as changed only if the user would see a
 * difference, and `entry` rejects elements that it can't read.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Entry, PlainForm } from './plain-form';

it.each([
  ['a text that was deleted again', null, '', false],
  ['a number that was typed again', 0, '0', false],
  [
    'a person who was typed and deleted again',
    { text: '' },
    { text: '', person: undefined },
    false,
  ],
  ['a deleted number', 0, '', true],
  ['another choice of students', [1, 2], [1], true],
  ['another person with the same name', { text: 'A', person: { id: 1 } }, { text: 'A' }, true],
])('detects changes: %s, from %o to %o', (_, start, value, isChanged) => {
  const form = new PlainForm<{ field: unknown }>(
    () => ({ field: start }),
    () => ({}),
  );
  // A different value comes first, because `set` ignores a value identical to the present one.
  form.set('field', 'something else');
  expect(form.changed()).toBe(true);
  form.set('field', value);
  expect(form.changed()).toBe(isChanged);
});

it('refuses a field that it can not read, because its value would be missing in the request', () => {
  @Component({
    selector: 'visit-form',
    imports: [Entry],
    template: '<input entry="name" [of]="form" />',
  })
  class VisitForm {
    readonly form = new PlainForm(
      () => ({ name: '' }),
      () => ({}),
    );
  }
  // The constructor of `Entry` throws, so creating the component is enough, without change
  // detection.
  expect(() => TestBed.createComponent(VisitForm)).toThrow('<input>');
});
