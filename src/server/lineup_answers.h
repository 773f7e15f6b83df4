// Line-ups are the player's own affair: the server takes them as they are.
#pragma once

class GameServer;

void answerLineups(GameServer& game);
