import { Model } from './model';
import { Transformer } from './transformer';

describe('Transformer', () => {
  it('converts names at any depth, but leaves the members of lists as they are', () => {
    const record = {
      school_details: { '2fa_enabled': true, 'x-y_z': null },
      a__b: 1,
      _id: 2,
      name_: 3,
      user_list: [{ full_name: 'Ada' }],
    };
    expect(new Transformer().fromUnderscoreToCamelCase(record)).toEqual({
      schoolDetails: { '2faEnabled': true, 'x-yZ': null },
      aB: 1,
      Id: 2,
      name: 3,
      userList: [{ full_name: 'Ada' }],
    });
  });
});

describe('Model', () => {
  class Period extends Model {
    declare startTime: string;
  }
  class Day extends Model {
    declare periods: Period[] | null;
    constructor(record?: object) {
      super(record, { periods: Period });
    }
  }

  it('converts the members of lists with their own model', () => {
    expect(new Day({ periods: [{ start_time: '09:00' }] }).periods?.[0]?.startTime).toBe('09:00');
  });

  it('keeps null for a missing list', () => {
    expect(new Day({ periods: null }).periods).toBeNull();
  });
});
