#include "battle/loading/battle_mode.h"

namespace {
BattleMode current;
}

const BattleMode& battleMode() { return current; }
void setBattleMode(BattleMode mode) { current = std::move(mode); }
