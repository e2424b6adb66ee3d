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

const mapEach = <Row>(convert: (record: object) => Row): OperatorFunction<object[], Row[]> =>
  map((records) => records.map(convert));

const toDepartmentGroup = (record: object) => {
  const { id, name, totalEmployees } = new DepartmentList(record);
  return new RecipientGroup({ groupId: id, title: name, recipientsCount: totalEmployees });
};

const toBatchGroup = (total: 'totalStudents' | 'totalParents') => (record: object) => {
  const { id, fullName, [total]: recipientsCount } = new BatchList(record);
  return new RecipientGroup({ groupId: id, title: fullName, recipientsCount });
};

const toProfile = (record: object) => new RecipientProfile(record);

/** How to load each audience. */
export const AUDIENCES: Record<RecipientType, Audience> = {
  [RecipientType.Employees]: {
    loadGroups: (service) =>
      service.loadDepartments().pipe(map(listOf('departments')), mapEach(toDepartmentGroup)),
    loadMembers: (service, id) =>
      service.loadEmployees(id).pipe(
        map(listOf('employees')),
        mapEach((record) => new EmployeeList(record)),
      ),
    subtitle: ({ employeeNumber }) => employeeNumber,
  },
  [RecipientType.Students]: {
    loadGroups: (service) =>
      service.loadBatches().pipe(map(listOf('batches')), mapEach(toBatchGroup('totalStudents'))),
    loadMembers: (service, id) =>
      service.loadStudents(id).pipe(map(listOf('students')), mapEach(toProfile)),
    subtitle: ({ admissionNo }) => admissionNo,
  },
  [RecipientType.Parents]: {
    loadGroups: (service) =>
      service
        .loadParentsBatches()
        .pipe(map(listOf('batches')), mapEach(toBatchGroup('totalParents'))),
    loadMembers: (service, id) =>
      service.loadParents(id).pipe(map(listOf('parents')), mapEach(toProfile)),
    subtitle: ({ tagLine }) => tagLine,
  },
};
