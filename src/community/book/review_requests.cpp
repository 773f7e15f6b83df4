#include "community/book/review_requests.h"

#include <algorithm>

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_define.h"
#include "engine/base/format.h"
#include "engine/data/json.h"
#include "rules/errors.h"

using namespace engine;

namespace {

constexpr double day = 24 * 60 * 60;  // seconds

}  // namespace

void WarnOfRefusedReview(const HttpHandler& reply) {
  if (reply.E != codeOf(Error::OneReviewADay)) return WarnOfError(reply);
  WriteTime last;
  const bool isKnown = reply.D && !fromJson(*reply.D, last) && last.wrtime;
  // If the time is missing, shows the longest possible wait.
  const double wait = isKnown ? std::clamp(*last.wrtime + day - Date::utcNow().toUnix(), 0., day) : day;
  PopupMessage::MSG_WARNING({}, format(Lang::ERROR_MSG(*reply.E), UIDefine::COUNTDOWN_STRING(wait, false, false)));
}
