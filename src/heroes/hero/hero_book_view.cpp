#include "heroes/hero/hero_book_view.h"

#include "engine/base/format.h"
#include "engine/data/json.h"

using namespace engine;

std::string HeroBookView::BuildInitData(int heroId, LineupManager::KIND kind, bool fromLobby) {
  return toJson(InitData{heroId, kind, fromLobby}, {.names = true});
}

std::string ModView::BuildInitData(int hero_id, int mod_index) { return format("{0},{1}", hero_id, mod_index); }
