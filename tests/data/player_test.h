// For tests of the player's data: loads the shipped tables, and provides an account that has just logged in.
#pragma once

#include "app/script_manager.h"
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "game_test.h"

struct PlayerTest : GameTest {
  UserData& user = *UserData::Instance();
  UserRecord& record = *UserRecord::Instance();
  RecordManager& records = *RecordManager::Instance();

  static void loadTables() {
    Lang::Instance()->init();
    ScriptManager::LoadAllScripts();
  }
  void login() {
    loadTables();
    user.Nickname = "Rowan";
    HeroData::INIT({}, {});
    records.loginComplete();
  }

  // Returns the id of the first row of a rank.
  template <class Script>
  static int first(UIDefine::RANK rank) {
    for (const auto& row : Script::GET_LIST())
      if (row->Rank == rank) return row->ID;
    return 0;
  }
};
