// What the steps of a tutorial do to the lobby. So far they only open its views. Every other background and action is
// passed over, and the first hero isn't chosen but given.
#include <algorithm>
#include <map>

#include "core/sound/sound_manager.h"
#include "core/ui/ui_view_manager.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "net/requests/tutorial_requests.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using BACKGROUND = TutorialScript::BACKGROUND;
using SELECT = TutorialScript::SELECT;

namespace {

struct Backdrop {
  View view;
  const char* data = "";
};

const std::map<BACKGROUND, Backdrop> backdrops{
    {BACKGROUND::MISSION, {View::mission}},
    {BACKGROUND::RELAY_STATION, {View::relayStation}},
    {BACKGROUND::HERO, {View::hero}},
    {BACKGROUND::BOOK, {View::book}},
    {BACKGROUND::WORLD, {View::world}},
    {BACKGROUND::LEAGUE, {View::league}},
    {BACKGROUND::WAR_ISLAND, {View::WarIsland}},
    {BACKGROUND::DEFENCE_VIEW, {View::WarIsland, "defence"}},
    {BACKGROUND::SUMMON_VIEW, {View::WarIsland, "summon"}},
    {BACKGROUND::CLAN_GUEST_VIEW, {View::clan_guest}},
    {BACKGROUND::RESEARCH_VIEW, {View::research}},
    {BACKGROUND::ITEM, {View::item}},
    {BACKGROUND::CONQUEST, {View::WarIsland, "conquest"}},
};

const std::map<SELECT, View> viewsToPush{
    {SELECT::HERO, View::hero},         {SELECT::BOOK, View::book},
    {SELECT::MOD, View::mod},           {SELECT::MISSION, View::mission},
    {SELECT::ITEM, View::item},         {SELECT::LEAGUE, View::league},
    {SELECT::WORLD, View::world},       {SELECT::WARISLAND, View::WarIsland},
    {SELECT::RESEARCH, View::research}, {SELECT::RELAY_STATION, View::relayStation},
};

bool ownsAHero() {
  return std::ranges::any_of(HeroData::GET_HERO_DATAS(), [](const auto& hero) { return hero->IsOwn; });
}

}  // namespace

void TutorialManager::goBackground(BACKGROUND background) {
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (!views || std::exchange(old_background, background) == background) return;
  if (background == BACKGROUND::MAIN) return views->GoMain();
  const auto found = backdrops.find(background);
  if (found != backdrops.end() && views->NowView() != found->second.view)
    views->GoView(found->second.view, found->second.data);
}

void TutorialManager::doSelect(SELECT select) {
  if (const Ref<SoundManager> sounds = SoundManager::instance()) sounds->PlayUISound(SoundManager::button_touch);
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (views && viewsToPush.contains(select)) views->PushView(viewsToPush.at(select));
}

// Without a hero the player could enter no battle.
void TutorialManager::report(const TutorialScript& step) {
  const int hero = ownsAHero() ? 0 : step.left_hero;
  TutorialPlay::Request(step.tutorial_Id, hero, [hero](const TutorialPlay&) {
    if (hero != 0) LineupManager::Instance()->SetLineupForTutorial(hero);
  });
}
