import { computed, effect, inject, signal } from '@angular/core';
import { PersistentStore } from '../../core/store/persistent-store';
import { Texts } from '../../core/texts/texts.service';
import { inOrder, Listed } from '../student-order';
import { SortOption } from './sort-button';

const BY_NAME = 0;

/** The order of students in the older register. All its lists share the choice, and the phone stores it. */
export class StudentSort {
  private readonly store = inject(PersistentStore);
  private readonly texts = inject(Texts);

  readonly options = computed((): SortOption[] => [
    { name: this.texts.get('student_attendance.name'), value: BY_NAME },
    { name: this.texts.get('student_attendance.roll_no'), value: 1 },
  ]);
  readonly chosen = signal(
    this.store.get('attendance_sort_type') ?? { name: 'Name', value: BY_NAME },
  );

  constructor() {
    effect(() => this.store.set('attendance_sort_type', this.chosen()));
  }

  sorted<Student extends Listed>(students: Student[]): Student[] {
    const order = this.chosen().value === BY_NAME ? 'StudentName' : 'RollNo';
    return inOrder(students, order, (student) => student);
  }
}

/** Finds students whose name contains a text. Spaces alone find all students. */
export function withName<Student extends Listed>(students: Student[], text: string): Student[] {
  const part = text.trim() && text.toLowerCase();
  return part ? students.filter(({ name }) => name?.toLowerCase().includes(part)) : students;
}
