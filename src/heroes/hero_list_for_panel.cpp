#include "heroes/hero_list_for_panel.h"

#include "data/player/account_events.h"
#include "data/player/add_resource_data.h"
#include "data/player/hero_data.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "engine/ui/theme.h"
#include "heroes/hero_face.h"

using namespace engine;
using Face = HeroListForPanel::Face;

REGISTER(HeroListForPanel)

namespace {

constexpr Color plain{1, 1, 1, 1};

bool compareForRank(const Face& a, const Face& b) {
  const HeroData &first = *a->heroData(), &second = *b->heroData();
  return first.Rank != second.Rank ? first.Rank > second.Rank : first.ID() < second.ID();
}

void colorLabel(const GameObject& button, Color color) {
  if (button) button->child(0)->get<Text>()->setColor(color);
}

}  // namespace

void HeroListForPanel::onCreated() {
  const GameObject prototype = Resources::Load<SceneObject>("HeroFace");
  for (const auto& hero : HeroData::GET_HERO_DATAS()) {
    const Face face = copy(prototype, heroFaceContent)->get<HeroFace>();
    face->object().name = hero->UNIT_SCRIPT->prefab;
    face->SetData(hero);
    face->SetClickAction([this, face] { pressed(face); });
    heroFaceList.push_back(face);
  }
  listen(AccountEvents::received, &HeroListForPanel::received);
  listen(AccountEvents::heroChanged, &HeroListForPanel::heroChanged);
}

void HeroListForPanel::received(RecordTypes::Place, const AddResourceData& goods, const std::string&) {
  if (!goods.hero.empty()) UpdateHeroFace();
}

void HeroListForPanel::heroChanged(const HeroData& hero) {
  for (const Face& face : heroFaceList)
    if (face->heroData().get() == &hero) face->RefeshHeroData();
}

// ---- Which heroes are shown

void HeroListForPanel::UpdateHeroFace() {
  if (ButtonsForLineup && ButtonsForLineup->activeInTree()) return showLineup();
  if (ButtonsForDefault) return OnClickDefault(int(sortRace));
  OnClickFeature(int(sortFeature));
}

void HeroListForPanel::OnClickDefault(int race) {
  sortRace = Unit::RACE(race);
  changeText("ButtonsForDefault/ButtonDefault", race);
  showButtons(false);
  showByRank(
      [this](const HeroData& hero) { return sortRace == Unit::RACE::ALL || hero.UNIT_SCRIPT->race == sortRace; });
}

void HeroListForPanel::OnClickFeature(int feature) {
  sortFeature = Unit::FEATURE(feature);
  changeText("ButtonsForFeature/ButtonFeature", feature);
  showByRank([this](const HeroData& hero) {
    return !hero.IsWork() && (sortFeature == Unit::FEATURE::ALL || hero.UNIT_SCRIPT->feature == sortFeature);
  });
}

void HeroListForPanel::OnClickLineup(int kind) {
  sortLineupKind = LineupManager::KIND(kind);
  changeText("ButtonsForLineup/ButtonLineup", kind);
  showButtons(true);
  showLineup();
  OnChangeLineupEvent(kind);
}

void HeroListForPanel::OnChangeButtons() {
  if (ButtonsForDefault && ButtonsForDefault->activeInTree()) return OnClickLineup(sortLineupKind);
  OnClickDefault(int(sortRace));
  OnChangeLineupEvent(-1);
}

void HeroListForPanel::changeText(const char* buttons, int value) {
  colorLabel(selectedButton, plain);
  selectedButton = object().find(buttons + std::to_string(value));
  colorLabel(selectedButton, themeColor("reward"));
}

void HeroListForPanel::showButtons(bool ofLineups) {
  if (ButtonsForDefault) ButtonsForDefault->setActive(!ofLineups);
  if (ButtonsForLineup) ButtonsForLineup->setActive(ofLineups);
}

void HeroListForPanel::showByRank(const std::function<bool(const HeroData&)>& passes) {
  std::ranges::sort(heroFaceList, compareForRank);
  std::vector<Face> faces;
  for (const Face& face : heroFaceList) {
    face->object().toLastSibling();
    if (face->heroData()->IsOwn && passes(*face->heroData())) faces.push_back(face);
  }
  show(faces);
}

void HeroListForPanel::showLineup() {
  std::vector<Face> faces;
  for (const auto& hero : LineupManager::Instance()->GetLineup(sortLineupKind, false))
    for (const Face& face : heroFaceList)
      if (face->heroData() == hero) faces.push_back(face);
  show(faces);
}

// Shows these faces first, in this order, and hides all others.
void HeroListForPanel::show(const std::vector<Face>& faces) {
  NoHero->setActive(faces.empty());
  for (const Face& face : heroFaceList) face->object().setActive(std::ranges::count(faces, face) > 0);
  for (std::size_t i = 0; i < faces.size(); ++i) {
    faces[i]->object().setSiblingIndex(int(i));
    faces[i]->RefeshHeroData();
  }
}

// ---- Selection

void HeroListForPanel::pressed(const Face& face) {
  if (face == SelectedHeroFace) return OnDoubleClickHeroEvent();
  if (SelectedHeroFace) SelectedHeroFace->Deselected();
  SelectedHeroFace = face;
  OnChangeSelectedHeroEvent(face);
}

void HeroListForPanel::SelectHeroFromData(const SharedRef<HeroData>& hero) {
  if (!hero) scrollTo(0);
  for (int i = 0; i < heroFaceContent->childCount(); ++i) {
    const Face face = heroFaceContent->child(i)->get<HeroFace>();
    if (hero ? face->heroData()->ID() != hero->ID() : !face->heroData()->IsOwn) continue;
    if (hero) scrollTo(i);
    return face->OnClick();
  }
}

// Stops at the list's end, so that the list doesn't spring back.
void HeroListForPanel::scrollTo(int position) {
  Rectangle& content = *heroFaceContent->rectangle();
  const Vec2 room = glm::max(content.size() - content.above()->size(), Vec2(0));
  const Vec3 way = heroFaceContent->child(position)->localPosition() - heroFaceContent->child(0)->localPosition();
  const Vec2 wanted = glm::clamp(Vec2(way.x, -way.y), Vec2(0), room);
  content.setAnchoredPosition(ButtonsForDefault ? Vec2(-wanted.x, 0) : Vec2(0, wanted.y));
}
