import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const LightBoxImagePageModule: Routes = [{ path: '', component: NotBuiltPage }];
