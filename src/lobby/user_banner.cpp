#include "lobby/user_banner.h"

#include <algorithm>

#include "core/assets/resources.h"
#include "data/player/user_data.h"
#include "engine/base/number.h"
#include "engine/base/split.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/lobby_requests.h"
#include "rewards/banner_script.h"
#include "rules/things.h"

using namespace engine;

REGISTER(UserBanner)

namespace {

enum Place { ID, CLAN, NICKNAME, INFO, PLACES };

constexpr float fadeTime = 0.2f;  // seconds

Ref<Sprite> picture(const char* kind, int id) { return Resources::Load<Sprite>(kind + std::to_string(id)); }

TableRow<BannerScript> rowOf(std::string id) {
  std::erase_if(id, [](char letter) { return letter < '0' || letter > '9'; });
  const TableRow<BannerScript> row = BannerScript::GET(parseInt(id).value_or(thing::firstBanner));
  return row ? row : BannerScript::GET(thing::firstBanner);
}

void show(Image& image, const Ref<Sprite>& sprite) {
  image.setSprite(sprite);
  image.object().setActive(bool(sprite));
}

void show(Text& label, const std::string& line) {
  label.setText(line);
  label.object().setActive(!line.empty());
}

}  // namespace

Ref<Sprite> UserBanner::GET_ICON_IMAGE(int banner_id) { return picture("banner/b_i_", banner_id); }
Ref<Sprite> UserBanner::GET_BACKGROUND_IMAGE(int b_p_id) { return picture("banner/b_p_", b_p_id); }
Ref<Sprite> UserBanner::GET_ACTOR_IMAGE(int b_p_c_id) { return picture("banner/b_p_c_", b_p_c_id); }
Ref<Sprite> UserBanner::GET_ICON_BACKGROUND_IMAGE(int b_i_p_id) { return picture("banner/b_i_p_", b_i_p_id); }

void UserBanner::SetData(const std::string& banner) {
  NickName.clear();  // so that a pending reply for another player is ignored
  if (!fill(banner)) return;
  isFilled = true;
  object().setActive(true);
}

void UserBanner::SetDataByNickName(const std::string& nickname) {
  if (nickname != NickName || !object().active()) isFilled = false;  // it may show another player's card
  NickName = nickname;
  object().setActive(true);
  BannerInfo::Request(NickName, whileAlive([this, nickname](const BannerInfo& reply) {
                        if (nickname != NickName) return;  // another player was chosen since
                        isFilled = true;
                        // On failure, hides the card, as its content belongs to another player.
                        if (!reply.IsSucceed() || !fill(reply.banner)) object().setActive(false);
                      }));
}

void UserBanner::CheckSelf() {
  const UserData& user = *UserData::Instance();
  const TableRow<BannerScript> chosen = BannerScript::GET(user.Banner);
  if (NickName == user.Nickname && chosen && chosen->Info == BannerScript::LeagueBoxOpen) SetDataByNickName(NickName);
}

void UserBanner::onEnabled() { object().getOrAdd<CanvasGroup>()->alpha = 0; }

void UserBanner::onFrame() {
  const float step = gameClock().realFrameTime / fadeTime;
  float& alpha = object().get<CanvasGroup>()->alpha;
  alpha = std::clamp(alpha + (isFilled ? step : -step), 0.f, 1.f);
}

bool UserBanner::fill(const std::string& banner) {
  const std::vector<std::string> told = split<std::string>(banner, ';');
  if (told.size() < PLACES) return false;
  show(*userText, told[NICKNAME]);
  show(*clanText, told[CLAN]);
  dress(rowOf(told[ID]).get(), told[INFO]);
  return true;
}

void UserBanner::dress(const BannerScript* row, const std::string& info) {
  if (row) background->setSprite(GET_BACKGROUND_IMAGE(row->b_p_id));
  show(*Icon, row ? GET_ICON_IMAGE(row->ID) : nullptr);
  show(*ActorImage, row && row->b_p_c_id != 0 ? GET_ACTOR_IMAGE(row->b_p_c_id) : nullptr);
  show(*IconBackground, row && row->b_i_p_id != 0 ? GET_ICON_BACKGROUND_IMAGE(row->b_i_p_id) : nullptr);
  show(*contentsText, row ? row->ConvertInfo(info) : "");
}
