import { map, Observable, OperatorFunction } from 'rxjs';
import { listOf } from '../core/http/reply';
import { Id } from '../core/models/model';
import { MessageService } from './message.service';
import { BatchList, DepartmentList, EmployeeList, RecipientProfile, RecipientType } from './models';
import { RecipientGroup } from './recipient-group';

interface Audience {
  /** Loads the departments of the employees, or the classes of the students and guardians. */
  loadGroups(service: MessageService): Observable<RecipientGroup[]>;
  loadMembers(service: MessageService, groupId: Id): Observable<RecipientProfile[]>;
  /** A second line that distinguishes members with the same name. */
  subtitle(member: RecipientProfile): string | undefined;
}

const each = <Row>(read: (record: object) => Row): OperatorFunction<object[], Row[]> =>
  map((records) => records.map(read));

const department = (record: object) => {
  const { id, name, totalEmployees } = new DepartmentList(record);
  return new RecipientGroup({ groupId: id, title: name, recipientsCount: totalEmployees });
};

const batch = (total: 'totalStudents' | 'totalParents') => (record: object) => {
  const { id, fullName, [total]: recipientsCount } = new BatchList(record);
  return new RecipientGroup({ groupId: id, title: fullName, recipientsCount });
};

const profile = (record: object) => new RecipientProfile(record);

/** How to load each audience. */
export const AUDIENCES: Record<RecipientType, Audience> = {
  [RecipientType.Employees]: {
    loadGroups: (service) =>
      service.loadDepartments().pipe(map(listOf('departments')), each(department)),
    loadMembers: (service, id) =>
      service.loadEmployees(id).pipe(
        map(listOf('employees')),
        each((record) => new EmployeeList(record)),
      ),
    subtitle: ({ employeeNumber }) => employeeNumber,
  },
  [RecipientType.Students]: {
    loadGroups: (service) =>
      service.loadBatches().pipe(map(listOf('batches')), each(batch('totalStudents'))),
    loadMembers: (service, id) =>
      service.loadStudents(id).pipe(map(listOf('students')), each(profile)),
    subtitle: ({ admissionNo }) => admissionNo,
  },
  [RecipientType.Parents]: {
    loadGroups: (service) =>
      service.loadParentsBatches().pipe(map(listOf('batches')), each(batch('totalParents'))),
    loadMembers: (service, id) =>
      service.loadParents(id).pipe(map(listOf('parents')), each(profile)),
    subtitle: ({ tagLine }) => tagLine,
  },
};
