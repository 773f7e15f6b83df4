#include "heroes/hero/hero_review.h"

#include "community/book/review_requests.h"
#include "community/chat/chatting_popup_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "data/player/hero_data.h"
#include "engine/base/format.h"
#include "engine/base/utf16.h"
#include "heroes/hero/hero_upgrade_panel.h"
#include "rules/errors.h"
#include "rules/text_lengths.h"

using namespace engine;

namespace {

std::string objectionTo(const std::string& text, const std::vector<int>& heroes) {
  if (utf16Length(text) < text_length::shortestReview) return Lang::MSG("REGISTER_COMMENT_ERROR_MIN");
  if (utf16Length(text) > text_length::longestReview) return Lang::MSG("REGISTER_COMMENT_ERROR_MAX");
  for (const int id : heroes) {
    const SharedRef<HeroData> hero = HeroData::GET(id);
    if (!hero || !hero->IsOwn) return Lang::ERROR_MSG(int(Error::HeroNotOwned));
    if (!HeroUpgradePanel::isFullyUpgraded(*hero)) return Lang::MSG("REGISTER_HERO_COMMMENT_ERROR");
  }
  return "";
}

void announce(const std::vector<int>& ids) {
  if (ids.size() == 1) return ChattingPopupManager::Instance()->AddReview(ids[0]);
  ChattingPopupManager::Instance()->AddReview(ids[0], ids[1], ids[2], ids[3], ids[4]);
}

}  // namespace

void HeroReview::send(const std::string& text, std::function<void()> registered) const {
  if (text.empty()) return;
  if (const std::string objection = objectionTo(text, heroes); !objection.empty()) {
    PopupMessage::MSG_WARNING({}, objection);
    return;
  }
  const auto answered = [ids = heroes, registered](const HttpHandler& reply) {
    if (!reply.IsSucceed()) return;
    registered();
    announce(ids);
  };
  if (lineup) return AnalyticsHeroLineUpReview::Request(text, *lineup, answered);
  AnalyticsHeroReview::Request(text, heroes.front(), answered);
}

std::string HeroReview::told(const char* key) const {
  std::array<std::string, LineupManager::MEMBEM_MAX> names;
  for (std::size_t i = 0; i < heroes.size(); ++i) names.at(i) = HeroData::GET(heroes[i])->GetName(true);
  return format(Lang::MSG(key), names[0], names[1], names[2], names[3], names[4]);
}
