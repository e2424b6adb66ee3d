import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const NotificationPageModule: Routes = [{ path: '', component: NotBuiltPage }];
