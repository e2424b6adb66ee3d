import { entriesIn } from '../../core/http/reply';
import { Id, Model } from '../../core/models/model';

/** The server may send numbers as texts. Undefined, null and "" mean that there is no number. */
export type Numeric = number | string | null | undefined;

export type AssessmentType =
  'SubjectAssessment' | 'ActivityAssessment' | 'AttributeAssessment' | 'SkillAssessment';

export class AssessmentGrade extends Model {
  declare id: Id;
  declare name: string;
  /** The lowest percentage for this grade. */
  declare minimumMarks?: Numeric;
  declare passCriteria?: unknown;
}

/** A student's mark in one column. */
export class AssessmentMark extends Model {
  declare assessmentId: Id;
  declare assessmentType?: string;
  /** The name of the attribute. */
  declare name?: string;
  declare marks?: Numeric;
  declare grade?: string | null;
  declare isAbsent?: boolean;
}

export class AssessmentStudent extends Model {
  declare id: Id;
  /** The student's id for saving marks. */
  declare formerId: Id;
  declare fullName: string;
  declare rollNumber?: string | null;
  declare admissionNo?: string | null;
  declare assessmentMark?: AssessmentMark[] | null;

  constructor(record?: object) {
    super(record, { assessmentMark: AssessmentMark });
  }
}

export class AssessmentSubSkill extends Model {
  declare assessmentId: Id;
  declare name: string;
  declare maximumMarks?: Numeric;
}

class SubjectSkills extends AssessmentSubSkill {
  declare subSkills?: AssessmentSubSkill[] | null;

  constructor(record?: object) {
    super(record, { subSkills: AssessmentSubSkill });
  }
}

export class AssessmentSkill extends Model {
  declare subjectSkills: SubjectSkills;

  constructor(record?: object) {
    super(record);
    this.subjectSkills = new SubjectSkills(this.subjectSkills);
  }
}

export class AssessmentAttribute extends Model {
  declare name: string;
  declare maximumMarks?: Numeric;
}

export class AttributeProfile extends Model {
  declare assessmentAttributes?: AssessmentAttribute[] | null;
  declare formula?: 'sum' | 'average' | 'bestof';
  declare maximumMarks?: Numeric;

  constructor(record?: object) {
    super(record, { assessmentAttributes: AssessmentAttribute });
  }
}

class GradeSet extends Model {
  declare gradesDetails?: AssessmentGrade[] | null;

  constructor(record?: object) {
    super(record, { gradesDetails: AssessmentGrade });
  }
}

/** A column of marks. */
export class AssessmentSchemaItem extends Model {
  declare assessmentId: Id;
  declare assessmentType?: string;
  declare label?: string;
  declare marks?: { max?: Numeric } | null;
  declare grade?: { items?: GradeSet } | null;

  constructor(record?: object) {
    super(record);
    if (this.grade?.items) this.grade.items = new GradeSet(this.grade.items);
  }
}

export class GroupBatch extends Model {
  declare assessmentType?: AssessmentType;
  declare submissionStatusText?: string;
  declare students?: AssessmentStudent[] | null;
  declare passCriteria?: Numeric;
  declare maximumMarks?: Numeric;
  declare gradeSetDetails?: GradeSet | null;
  declare skillAssessments?: AssessmentSkill[] | null;
  declare assessmentAttributeProfile?: AttributeProfile | null;

  constructor(record?: object) {
    super(record, { students: AssessmentStudent, skillAssessments: AssessmentSkill });
    this.gradeSetDetails = new GradeSet(this.gradeSetDetails ?? undefined);
    this.assessmentAttributeProfile = new AttributeProfile(
      this.assessmentAttributeProfile ?? undefined,
    );
  }
}

/** An assessment of a class, with the marks entered so far. */
export class AssessmentData extends Model {
  declare rollNoEnabled?: unknown;
  declare groupBatch: GroupBatch;
  declare schemaJson?: {
    assessmentMarksAttributes?: { items?: (object[] | null)[] | null } | null;
  } | null;
  /** The columns of the marks. */
  readonly columns: AssessmentSchemaItem[];

  constructor(record?: object) {
    super(record);
    this.groupBatch = new GroupBatch(this.groupBatch);
    const columns = entriesIn(this.schemaJson?.assessmentMarksAttributes?.items?.[0]);
    this.columns = columns.map((column) => new AssessmentSchemaItem(column));
  }
}
