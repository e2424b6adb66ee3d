import { Directive, input, linkedSignal } from '@angular/core';

/** Shows a school's logo: `<img [schoolLogo]="url" alt="" />`. If it can't be loaded, shows a default picture. */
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
