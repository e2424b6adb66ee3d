import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const StaticPagePageModule: Routes = [{ path: '', component: NotBuiltPage }];
