import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const WalkthroughPageModule: Routes = [{ path: '', component: NotBuiltPage }];
