import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const ContactAdminPageModule: Routes = [{ path: '', component: NotBuiltPage }];
