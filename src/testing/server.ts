import {
  HTTP_INTERCEPTORS,
  HttpBackend,
  HttpXhrBackend,
  provideHttpClient,
  withInterceptorsFromDi,
} from '@angular/common/http';
import { provideHttpClientTesting } from '@angular/common/http/testing';
import { AuthInterceptor } from '../app/core/http/auth.interceptor';

/** For tests: requests with the headers of the real app, answered through `HttpTestingController`. */
export const provideTestServer = () => [
  provideHttpClient(withInterceptorsFromDi()),
  provideHttpClientTesting(),
  { provide: HttpXhrBackend, useExisting: HttpBackend },
  { provide: HTTP_INTERCEPTORS, useExisting: AuthInterceptor, multi: true },
];
