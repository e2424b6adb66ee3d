import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const SchoolSearchPageModule: Routes = [{ path: '', component: NotBuiltPage }];
