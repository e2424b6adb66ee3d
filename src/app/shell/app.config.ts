/*
 * Sets up what the whole app shares: global error listeners, HTTP with the auth interceptor,
 * Ionic, and the router with its first routes.
 */
import { HTTP_INTERCEPTORS, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { ApplicationConfig, provideBrowserGlobalErrorListeners } from '@angular/core';
import {
  provideRouter,
  RouteReuseStrategy,
  withComponentInputBinding,
  withDisabledInitialNavigation,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { AuthInterceptor } from '../core/http/auth.interceptor';
import { firstRoutes } from './first.routes';
import { provideIonic } from './provide-ionic';

/**
 * Without `withInterceptorsFromDi()`, `HttpClient` would ignore the class registered under
 * `HTTP_INTERCEPTORS`. `useExisting` shares one `AuthInterceptor` with other code that injects it;
 * `useClass` would create a second one.
 */
export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideHttpClient(withInterceptorsFromDi()),
    { provide: HTTP_INTERCEPTORS, useExisting: AuthInterceptor, multi: true },
    provideIonic(),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    // The router doesn't open the first page by itself: AppComponent chooses it.
    provideRouter(firstRoutes, withComponentInputBinding(), withDisabledInitialNavigation()),
  ],
};
