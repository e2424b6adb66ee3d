import { Component, computed, input } from '@angular/core';

export interface Figure {
  name: string;
  value?: string | number | null;
  /** The part of the ring that shows this figure. */
  part?: 'present' | 'missed';
}

/**
 * A ring with the parts "present" and "missed", and figures beside it. `present` is in per cent. If it
 * is NaN, only the figures appear.
 */
@Component({
  selector: 'attendance-ring',
  template: `
    @if (isKnown()) {
      <div class="ring" aria-hidden="true" [style.--present.%]="present()"></div>
    }
    <dl>
      @for (figure of figures(); track figure.name) {
        <div>
          <dt [class]="figure.part">{{ figure.name }}</dt>
          <dd>
            <bdi>{{ figure.value ?? '–' }}</bdi>
          </dd>
        </div>
      }
    </dl>
  `,
  styles: `
    :host {
      --present-colour: #2e4c6f;
      --missed-colour: #c24587;
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: center;
      gap: 12px;
      margin: var(--space-m);
      padding: var(--space-m);
      border-radius: var(--radius);
      background: var(--surface);
      box-shadow: var(--shadow);
    }
    :host-context([color-theme='dark']) {
      --present-colour: #8fb2e0;
      --missed-colour: #f08fc0;
    }
    .ring {
      width: clamp(84px, 28vw, 116px);
      aspect-ratio: 1;
      border-radius: 50%;
      background: conic-gradient(
        var(--present-colour) var(--present),
        var(--missed-colour) var(--present)
      );
      mask: radial-gradient(closest-side, transparent 61%, #000 62%);
    }
    dl {
      flex: 1 1 9rem;
      display: grid;
      gap: var(--space-s);
      margin: 0;
    }
    /* With large text, the value wraps below its name. */
    dl div {
      display: flex;
      flex-wrap: wrap;
      align-items: baseline;
      gap: 0 var(--space-xs);
    }
    dt {
      flex: 1 1 4.5rem;
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
    dt:is(.present, .missed)::before {
      content: '';
      display: inline-block;
      width: 0.7em;
      aspect-ratio: 1;
      margin-inline-end: var(--space-s);
      border-radius: 2px;
      background: var(--present-colour);
    }
    dt.missed::before {
      background: var(--missed-colour);
    }
    dd {
      margin-inline: auto 0;
      font-weight: 650;
      font-variant-numeric: tabular-nums;
      text-align: end;
    }
  `,
})
export class AttendanceRing {
  readonly present = input.required<number>();
  readonly figures = input.required<Figure[]>();
  readonly isKnown = computed(() => Number.isFinite(this.present()));
}
