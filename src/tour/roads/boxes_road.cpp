// Developer scenes: message boxes of each kind, the list of rewards, and the cards of a party.
#include "tour/tour_script.h"

namespace {

struct Box {
  const char *kind, *picture, *closer;
};
constexpr Box boxes[] = {
    {"Message", "message", "OkButton"},    {"Question", "question", "YesButton"}, {"For today", "today", "NoButton"},
    {"Text", "text", "YesButton"},         {"Price", "price", "NoButton"},        {"Not enough", "lack", "OkButton"},
    {"Operators", "news", "RewardButton"}, {"Mail", "mail", "RewardButton"},      {"Award", "award", "YesButton"},
};

void play(TourDriver& player) {
  player.arrive().openScene("Boxes");
  for (const Box& box : boxes) player.go(std::string("Kinds/") + box.kind, 0.5f).look(box.picture).go(box.closer, 0.3f);
  player.go("Kinds/Notice").look("notice");
  player.openScene("Records").wait(0.5f).look("received");
  player.openScene("PartyCards").wait(0.5f).go("Cards/Doodle", 0.3f).look("party-cards");
}

const TourScript road(TourScript::Tools, "boxes", play);

}  // namespace
