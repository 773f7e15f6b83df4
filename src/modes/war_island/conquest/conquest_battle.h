// What the three kinds of a conquest's battles share.
#pragma once

int conquestEnemyRank();  // in the selected stage, at the party's grade
// The end of every one of them: the server hears of it, and the player sees how it went.
void showConquestResult(bool isWin);
