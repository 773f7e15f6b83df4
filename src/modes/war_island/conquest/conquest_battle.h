// What the three kinds of a conquest's battles share.
#pragma once

int conquestEnemyRank();  // in the selected stage, at the party's grade
int conquestStageBuff();  // that the selected stage promises
// What every one of them shows at its end. Nothing of it is credited.
void showConquestResult(bool isWin);
