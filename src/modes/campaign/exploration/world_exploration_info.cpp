#include "modes/campaign/exploration/world_exploration_info.h"

#include "core/tables/lang.h"
#include "data/player/account_events.h"
#include "data/player/add_resource_data.h"
#include "data/player/hero_data.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "modes/campaign/exploration/hero_exploration_panel.h"
#include "modes/campaign/exploration/hero_list_for_exploration.h"

using namespace engine;

REGISTER(WorldExplorationInfo)

namespace {

constexpr float fadingTime = 0.2f;  // seconds
constexpr std::array raceNames{"ALL", "HISTORY", "MYTHOLOGY", "LITERATURE"};

// Returns the ids of heroes that are exploring; those that are back come first.
std::vector<int> explorersOf(Unit::RACE race) {
  std::vector<int> back, away;
  for (int slot = 0; slot < HeroData::EXPLORATION_MAX; ++slot) {
    const SharedRef<HeroData> hero = HeroData::GET(HeroData::GET_EXPLORATION_HERO(slot));
    if (hero && hero->UNIT_SCRIPT->race == race)
      (HeroData::GET_EXPLORATION_REMAIN_TIME(slot) < 0 ? back : away).push_back(hero->ID());
  }
  back.insert(back.end(), away.begin(), away.end());
  return back;
}

void putAway(SceneObject& panel, const GameObject& spare) {
  panel.setActive(false);
  panel.setParent(spare);
}

}  // namespace

void WorldExplorationInfo::onCreated() {
  MapPanel::onCreated();
  listen(HeroListForExploration::OnDoubleClickHeroEvent, &WorldExplorationInfo::OnDoubleClickHeroEvent);
  listen(AccountEvents::lineupChanged, &WorldExplorationInfo::heroesChanged);
  listen(AccountEvents::received, &WorldExplorationInfo::received);
}

void WorldExplorationInfo::SetData(Unit::RACE race, std::function<void()> onChange) {
  selectedRace = race;
  UpdateWorldViewEffect = std::move(onChange);
  if (activeAndEnabled()) InitUI();
  open();
}

void WorldExplorationInfo::InitUI() {
  for (auto& [hero, fading] : std::exchange(onRemoveHeroIDs, {})) fading.stop();
  for (const auto& [hero, panel] : std::exchange(panelLists, {})) putAway(panel->object(), deactiveParent);
  for (const int hero : explorersOf(selectedRace)) MakePanel(hero);
  SetEmptyImages();
  title->setText(format(Lang::MSG("EXPLORATION_OF"), Lang::MSG(raceNames.at(std::size_t(selectedRace)))));
  herolist->SetRaceHeroes(selectedRace);
  SetDesc();
}

void WorldExplorationInfo::received(RecordTypes::Place, const AddResourceData& goods, const std::string&) {
  if (!goods.hero.empty()) heroesChanged();
}

// Updates the list when the heroes or line-ups have changed.
void WorldExplorationInfo::heroesChanged() {
  if (!activeAndEnabled()) return;
  herolist->SetRaceHeroes(selectedRace);
  SetDesc();
}

void WorldExplorationInfo::SetEmptyImages() const {
  for (std::size_t i = 0; i < emptyImgs.size(); ++i) emptyImgs[i]->setActive(i >= panelLists.size());
}

void WorldExplorationInfo::SetDesc() const {
  const bool isFull = HeroData::GET_EXPLORATION_COUNT_AT_RACE(selectedRace) >= HeroData::EXPLORATION_RACE_MAX;
  MaxHero->setActive(isFull);
  ImpossibleHero->setActive(!isFull && herolist->GetHeroesCount() == 0);
}

void WorldExplorationInfo::OnDoubleClickHeroEvent() {
  if (!isOpen()) return;
  const HeroData& hero = *herolist->SelectedHeroFace->heroData();
  if (!panelLists.contains(hero.ID()))
    MakePanel(hero.ID());
  else if (!hero.IsWork())
    RemovePanel(hero.ID());
}

void WorldExplorationInfo::MakePanel(int heroId) {
  if (panelLists.contains(heroId) || deactiveParent->children().empty()) return;
  const Ref<HeroExplorationPanel> panel = deactiveParent->child(0)->get<HeroExplorationPanel>();
  panelLists[heroId] = panel;
  panel->object().setParent(activeParent);
  panel->UpdateEvent = whileAlive([this](int hero) { UpdatePanel(hero); });
  panel->ReturnEvent = whileAlive([this] { herolist->UpdateHeroFace(); });
  panel->SetData(heroId);
  SetEmptyImages();
}

void WorldExplorationInfo::RemovePanel(int heroId) {
  if (!activeAndEnabled() || !panelLists.contains(heroId) || onRemoveHeroIDs.contains(heroId)) return;
  onRemoveHeroIDs[heroId] = start(fadeOut(heroId));
}

Sequence WorldExplorationInfo::fadeOut(int heroId) {
  const GameObject panel = panelLists.at(heroId)->object();
  panel->get<CanvasGroup>()->touch = false;
  panel->get<Animator>()->play("off");
  co_await seconds(fadingTime);
  putAway(*panel, deactiveParent);
  panelLists.erase(heroId);
  onRemoveHeroIDs.erase(heroId);
  SetEmptyImages();
  SetDesc();
}

void WorldExplorationInfo::UpdatePanel(int heroId) {
  if (UpdateWorldViewEffect) UpdateWorldViewEffect();
  herolist->UpdateHeroFace();
  SetDesc();
  for (const auto& [hero, panel] : panelLists) panel->CheckGold();

  const HeroData& hero = *HeroData::GET(heroId);
  if (!hero.IsWork()) return RemovePanel(heroId);
  if (const auto shown = panelLists.find(heroId); shown != panelLists.end()) return shown->second->SetOnExploration();
  if (hero.UNIT_SCRIPT->race == selectedRace) MakePanel(heroId);
}
