// Shared by the three kinds of conquest battles: stages, defences and raids.
#pragma once

int conquestEnemyRank();  // in the selected stage, at the party's grade
// Reports the battle to the server and shows the result screen.
void showConquestResult(bool isWin);
