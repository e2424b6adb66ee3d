import { Id, Model } from './model';

/** An employee's record. */
export class EmployeeDetails extends Model {
  declare fullName: string;
  declare profilePhoto?: string;
  declare employeeDepartmentName: string;
  declare employeePositionName: string;
  /** The members have the server's own field names. */
  declare additionalDetails?: AdditionalDetail[];
}

/** A student's record. */
export class StudentData extends Model {
  declare id: Id;
  declare fullName: string;
  declare profilePhoto?: string;
  declare batchCourseName: string;
  declare batchName: string;
  declare admissionNo: string;
  /** The student's number in their class. */
  declare studentRollNumber?: string | null;
  /** The members have the server's own field names. */
  declare additionalDetails?: AdditionalDetail[];
}

export interface AdditionalDetail {
  name: string;
  info?: string;
  photo_url?: string;
  photo_file_name?: string;
}
