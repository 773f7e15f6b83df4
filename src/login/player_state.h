// The player's data as sent with the login. The server's account inherits this record.
#pragma once

#include <optional>

#include "core/base/option.h"
#include "data/player/event_info.h"
#include "data/player/fellowship_info.h"
#include "data/player/hero_info.h"
#include "data/player/record_info.h"
#include "data/player/tutorial_info.h"
#include "data/player/user_data.h"
#include "rules/lineups.h"

struct PlayerState {
  using Ids = std::vector<int>;

  std::string nickname;
  int exp = 0;
  int banner = 0;
  int gold = 0, chip = 0, ball = 0, ball_super = 0;
  std::vector<StageInfo> stage_info;
  std::vector<HeroInfo> hero_info;
  HeroWorkInfo hero_work_info;
  Ids skin_list;
  Ids research_list, school_list;  // goals and lessons whose reward was collected
  SchoolInfo school_record_info;
  std::vector<OwnedInfo> spray_info, mod_info, item_info;
  RecordInfo record_info;
  ExpInfo exp_info;
  FellowshipInfo fellowship_info;

  Ids l_formation;  // by kind of line-up, like l_chain_attack
  std::vector<std::string> l_chain_attack;
  Ids l_friendly, l_world, l_league, l_defence, l_summon, l_conquest, l_competition, l_plug;

  Option option;
  TutorialInfo tutorial;
  Ids product;             // products that were ever bought
  std::string app_review;  // "ENABLE": the reward for a review was collected
  std::vector<EventList> event_list;
  std::optional<EventWordCompletionInfo> event_word_completion;
  std::optional<EventFoolsDay> event_fools_day;
  int open_ball_super = 0;

  FIELDS(nickname, exp, banner, gold, chip, ball, ball_super, stage_info, hero_info, hero_work_info, skin_list,
         research_list, school_list, school_record_info, spray_info, mod_info, item_info, record_info, exp_info,
         fellowship_info, l_formation, l_chain_attack, l_friendly, l_world, l_league, l_defence, l_summon, l_conquest,
         l_competition, l_plug, option, tutorial, product, app_review, event_list, event_word_completion,
         event_fools_day, open_ball_super)

  static int count(const std::vector<OwnedInfo>& owned, int id);
  HeroInfo* findHero(int id);  // nullptr if the player doesn't own the hero
  const HeroInfo* findHero(int id) const { return const_cast<PlayerState*>(this)->findHero(id); }
  bool isExploring(int hero) const;
  StageInfo& stage(int id);  // adds the stage if it is missing
  int stagesWon(int challenge) const;

  Ids& lineup(lineup::Kind kind);
  const Ids& lineup(lineup::Kind kind) const { return const_cast<PlayerState*>(this)->lineup(kind); }
  lineup::Kind lineupInUse(lineup::Kind kind) const { return lineup::inUse(kind, l_friendly); }
  // Call this before the line-up for `kind` is changed. For friendly battles, copies the world map's line-up if they
  // still use it.
  void beginOwnLineup(lineup::Kind kind);
};
