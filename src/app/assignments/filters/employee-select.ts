/*
 * Loads the departments, then the employees of the chosen one, and keeps both choices in the
 * `selection` model that the parent binds. The department id in `selection` is the parameter of
 * the employee request, so the first load has to settle a department before the second has an id
 * to work with. Each reply also corrects `selection`, so that it fits the loaded rows.
 */
import { Component, inject, model } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { map, tap } from 'rxjs';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { listOf } from '../../core/http/reply';
import { MoreRows } from '../../core/lists/more-rows';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChoiceField } from '../../core/ui/choice-field';
import { MessageService } from '../../messaging/message.service';
import { Choices, Department, availableIds } from './choices';

/** Lets the user choose a department, and one or all of its employees. */
@Component({
  selector: 'employee-select',
  imports: [ChoiceField, IonItem, IonRadio, IonRadioGroup, LoadEnd, MoreRows, TranslatorPipe],
  template: `
    <choice-field
      label="employee_select.department"
      [list]="departments"
      [options]="departments.value()"
      [value]="selection().selectedDepartment?.id"
      (valueChange)="chooseDepartment($event!)"
    />
    @if (employees.value(); as all) {
      @if (all.length) {
        <h2>{{ 'employee_select.employees' | translator }}</h2>
        <ion-radio-group
          [value]="selection().selectedEmployees[0] ?? ALL"
          (ionChange)="chooseEmployee($event.detail.value)"
        >
          <ion-item>
            <ion-radio [value]="ALL">{{ 'filter.options.all' | translator }}</ion-radio>
          </ion-item>
          @for (employee of all.slice(0, more.count()); track employee.id) {
            <ion-item>
              <ion-radio [value]="employee.id">{{ employee.full_name }}</ion-radio>
            </ion-item>
          }
        </ion-radio-group>
        <more-rows #more [of]="all" />
      } @else {
        <p>{{ 'employee_select.no_employees' | translator }}</p>
      }
    } @else {
      <load-end [of]="employees" />
    }
  `,
})
export class EmployeeSelectComponent {
  private readonly service = inject(MessageService);
  readonly selection = model.required<Choices['department_employee']>();
  /**
   * Radio value for "all employees". It does not enter `selection`: `chooseEmployee` turns it into
   * an empty list, and the template shows an empty list as this value.
   */
  readonly ALL = -1;

  readonly departments = load({
    stream: () =>
      this.service.loadDepartments().pipe(
        map((reply) => listOf('departments')(reply) as Department[]),
        tap((departments) => {
          // A chosen department that is still in the reply stays. Otherwise the first one replaces
          // it, and the employees are emptied because they belonged to the old department. With an
          // empty reply, `departments[0]` is undefined, so no department is chosen.
          const chosen = this.selection().selectedDepartment;
          if (!departments.some(({ id }) => id === chosen?.id))
            this.selection.set({ selectedDepartment: departments[0], selectedEmployees: [] });
        }),
      ),
    forbidden: 'stay',
  });
  readonly employees = load({
    // Returns only the id, because the stream below replaces the `selection` object after each
    // reply. The id stays equal then, while the whole object would be a new value each time.
    params: () => this.selection().selectedDepartment?.id,
    stream: (id) =>
      this.service.loadEmployees(id).pipe(
        map((reply) => listOf('employees')(reply) as { id: Id; full_name: string }[]),
        tap((employees) =>
          this.selection.update((choice) => ({
            ...choice,
            selectedEmployees: availableIds(employees, choice.selectedEmployees),
          })),
        ),
      ),
    forbidden: 'stay',
  });

  chooseDepartment(id: Id): void {
    // The options come from the same `departments.value()`, so an id can only be chosen once the
    // list is there. The `!` relies on this.
    const selectedDepartment = this.departments.value()!.find((department) => department.id === id);
    this.selection.set({ selectedDepartment, selectedEmployees: [] });
  }

  chooseEmployee(id: Id): void {
    // Holds one id at most: 12 gives [12], and `ALL` gives [].
    this.selection.update((choice) => ({
      ...choice,
      selectedEmployees: id === this.ALL ? [] : [id],
    }));
  }
}
