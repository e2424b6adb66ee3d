import { Id, Model } from './model';

/** An employee as he reads on profile pages. */
export class EmployeeDetails extends Model {
  declare fullName: string;
  declare profilePhoto?: string;
  declare employeeDepartmentName: string;
  declare employeePositionName: string;
  /** Members keep the server's names. */
  declare additionalDetails?: AdditionalDetail[];
}

/** A student's record; a student's sign-in comes in the same form. */
export class StudentData extends Model {
  declare id: Id;
  declare fullName: string;
  declare profilePhoto?: string;
  declare batchCourseName: string;
  declare batchName: string;
  declare admissionNo: string;
  /** In the list of a class. */
  declare studentRollNumber?: string | null;
  /** Members keep the server's names. */
  declare additionalDetails?: AdditionalDetail[];
}

export interface AdditionalDetail {
  name: string;
  info?: string;
  photo_url?: string;
  photo_file_name?: string;
}
