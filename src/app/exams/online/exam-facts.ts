import { Component, input } from '@angular/core';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ValueRows } from '../../core/ui/value-rows';
import { OnlineExam } from './online-exam.provider';

/** The dates, the duration and the pass percentage of an online exam: `<exam-facts [exam]="exam" />` */
@Component({
  selector: 'exam-facts',
  imports: [CustomDateFormatPipe, TranslatorPipe, ValueRows],
  template: `
    @let time = { value: exam().maximum_time ?? 0 };
    <value-rows
      [rows]="[
        ['online_exam.exam_name', exam().name],
        ['online_exam.exam_start_date', exam().start_date | customDateFormat: 'D.M.YYYY hh:mm A'],
        ['online_exam.exam_end_date', exam().end_date | customDateFormat: 'D.M.YYYY hh:mm A'],
        ['online_exam.max_time', 'online_exam.max_time_value' | translator: time],
        ['online_exam.pass_percentage', exam().pass_percentage],
      ]"
    />
  `,
})
export class ExamFacts {
  readonly exam = input.required<OnlineExam>();
}
