// The guide that the lobby's plug button opens, and the options.
#include "engine/ui/press.h"
#include "tour/tour_script.h"

namespace {

void play(TourDriver& player) {
  player.arrive();
  player.go("Plug", 5).look("guide").go("FocusArea", 1.5f);
  player.go("EtcButtons/Setup").look("account");
  player.go("Tabs/Sound", 0.2f).look("sound");
  player.go("Tabs/Graphic", 0.2f).look("graphics");
  player.go("Tabs/Push", 0.2f).look("notices");
  player.go("Tabs/Language", 0.2f).look("languages");
  player.back().expect(!engine::findShown("Tabs/Language"), "the back key closes the options");
}

const TourScript road(TourScript::Lobby, "options", play);

}  // namespace
