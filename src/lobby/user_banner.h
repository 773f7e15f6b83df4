// The card that shows a player to others: its pictures, nickname and clan, and one fact about the player.
#pragma once

#include <string>

#include "core/base/game_object.h"

class BannerScript;

class UserBanner : public engine::Component {
  COMPONENT(UserBanner, engine::Component)
  using Picture = engine::Ref<engine::Sprite>;

  static Picture GET_ICON_IMAGE(int banner_id);
  static Picture GET_BACKGROUND_IMAGE(int b_p_id);
  static Picture GET_ACTOR_IMAGE(int b_p_c_id);
  static Picture GET_ICON_BACKGROUND_IMAGE(int b_i_p_id);

  // Fills and shows the card from the server's "id;clan;nickname;info". Texts with fewer fields change nothing.
  void SetData(const std::string& banner);
  // Gets the card's text from the server. Another player's card fades out until the reply comes. If the card is hidden
  // meanwhile, the reply doesn't show it again.
  void SetDataByNickName(const std::string& nickname);
  // After a league box was opened: refreshes the card if it is the player's own and shows the number of opened boxes.
  void CheckSelf();
  std::string NickName;  // the player whose card was requested last

  engine::Ref<engine::Image> background, ActorImage, IconBackground, Icon;
  engine::Ref<engine::Text> userText, clanText, contentsText;
  FIELDS(background, ActorImage, IconBackground, Icon, userText, clanText, contentsText)

  void onEnabled() override;
  void onFrame() override;

 private:
  bool fill(const std::string& banner);
  void dress(const BannerScript* row, const std::string& info);

  bool isFilled = false;  // with the card of `NickName`
};
