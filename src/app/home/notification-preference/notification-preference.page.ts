import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const NotificationPreferencePageModule: Routes = [{ path: '', component: NotBuiltPage }];
