import { Directive, input, linkedSignal } from '@angular/core';

/** A school's logo, or the built-in one when it can't be had: `<img [schoolLogo]="url" alt="" />`. */
@Directive({
  selector: 'img[schoolLogo]',
  host: {
    '[src]': 'shown()',
    '[class.img-onerror]': 'failed()',
    '(error)': 'failed.set(true)',
  },
})
export class SchoolLogo {
  readonly schoolLogo = input.required<string | null | undefined>();
  readonly failed = linkedSignal({ source: this.schoolLogo, computation: () => false });

  shown(): string {
    return (!this.failed() && this.schoolLogo()) || './assets/img/org.png';
  }
}
