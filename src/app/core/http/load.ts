import { inject, ResourceRef } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { Observable, tap } from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { FailureRules, Failures } from './failures.service';

interface Load<Value, Params> extends FailureRules {
  /** What the value depends on; while it is undefined, nothing is loaded. */
  params?: () => Params;
  stream: (params: Exclude<Params, undefined>) => Observable<Value>;
  /** Text of the shared loader while the request runs; without one the page shows its own. */
  loader?: string;
}

/**
 * A value from the server that belongs to a choice. A new choice drops the old value and its late
 * reply at once, and so does leaving the page for good. Call it where a page's fields are made.
 */
export function load<Value, Params = true>(
  options: Load<Value, Params>,
): ResourceRef<Value | undefined> {
  const failures = inject(Failures);
  const common = inject(CommonService);
  return rxResource({
    params: options.params ?? (() => true as Params),
    stream: ({ params }) => {
      const request = options
        .stream(params)
        .pipe(tap({ error: (error: unknown) => failures.show(error, options) }));
      return options.loader ? request.pipe(common.whileLoading(options.loader)) : request;
    },
  });
}
