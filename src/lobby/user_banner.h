// The card with which a player is shown to others: its pictures, nickname and clan, and one line of what was achieved.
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

  // Fills and shows it from the server's "id;clan;nickname;info". A text with fewer fields changes nothing.
  void SetData(const std::string& banner);
  // Asks the server. Meanwhile the card keeps its place unseen; whoever hides it then is not overruled by the reply.
  void SetDataByNickName(const std::string& nickname);
  // After a league box was opened: asks again if the card is the player's own and counts such boxes.
  void CheckSelf();
  std::string NickName;  // whose card was asked for last

  engine::Ref<engine::Image> background, ActorImage, IconBackground, Icon;
  engine::Ref<engine::Text> userText, clanText, contentsText;
  FIELDS(background, ActorImage, IconBackground, Icon, userText, clanText, contentsText)

 private:
  bool fill(const std::string& banner);
  void dress(const BannerScript* row, const std::string& info);
  void setSeen(bool seen);
};
