import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const TutorialPageModule: Routes = [{ path: '', component: NotBuiltPage }];
