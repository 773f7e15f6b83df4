// The result page, shown at the end of a conquest: the conquered stages, each member's contribution, and the player's
// reward box.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "modes/war_island/conquest/conquest_game_manager.h"

class ConquestEndMember : public engine::Component {
  COMPONENT(ConquestEndMember, engine::Component)

  void SetData(const ConquestGameData::Member& member, const std::string& model, bool isBest);

  engine::Ref<engine::Image> Figure;
  engine::Ref<engine::Text> Nickname, Contribute, Battles;
  GameObject Crown;
  FIELDS(Figure, Nickname, Contribute, Battles, Crown)
};

class ConquestEndPage : public engine::Component {
  COMPONENT(ConquestEndPage, engine::Component)

  void SetData(const ConquestGameManager::Result& result);
  void OnClickBox();
  void OnClickLeave();
  OPERATIONS(OnClickBox, OnClickLeave)

  engine::Ref<engine::Text> Title, Summary, Gold, BoxDesc;
  engine::Ref<engine::Button> BoxButton;
  engine::Ref<engine::Image> BoxImage;
  std::vector<engine::Ref<engine::Sprite>> BoxSprite;  // by the box's number, from 1
  std::vector<engine::Ref<ConquestEndMember>> Members;
  FIELDS(Title, Summary, Gold, BoxDesc, BoxButton, BoxImage, BoxSprite, Members)

 private:
  int mod = 0;
};
