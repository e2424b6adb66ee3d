import {
  HTTP_INTERCEPTORS,
  HttpBackend,
  HttpXhrBackend,
  provideHttpClient,
  withInterceptorsFromDi,
} from '@angular/common/http';
import { provideHttpClientTesting } from '@angular/common/http/testing';
import { AuthInterceptor } from '../app/core/http/auth.interceptor';

/** For unit tests: requests have the headers of the real app, and `HttpTestingController` replies to them. */
export const provideTestServer = () => [
  provideHttpClient(withInterceptorsFromDi()),
  provideHttpClientTesting(),
  { provide: HttpXhrBackend, useExisting: HttpBackend },
  { provide: HTTP_INTERCEPTORS, useExisting: AuthInterceptor, multi: true },
];
