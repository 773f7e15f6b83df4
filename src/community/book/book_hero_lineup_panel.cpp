#include "community/book/book_hero_lineup_panel.h"

#include <algorithm>

#include "community/book/book_builds.h"
#include "community/book/book_change_effect.h"
#include "core/sound/sound_manager.h"
#include "data/player/hero_data.h"
#include "data/tables/skin_script.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"

using namespace engine;

REGISTER(BookHeroLineupPanel)

namespace {

constexpr float stepTime = 0.3f;  // seconds from one slot to the next
constexpr float swipe = 100;      // pixels; shorter moves are taps

std::string placeOf(int slot) { return format("Hero{0}", slot); }

}  // namespace

void BookHeroLineupPanel::clear() {
  lineupInfos.clear();
  DeactiveFomation();
  rest(alone);
  CanvasGroup& cg = *object().get<CanvasGroup>();
  cg.alpha = 0;
  cg.touch = false;
}

void BookHeroLineupPanel::SetData(HeroInfo info, int index) {
  shownInfo = info;
  SelectedHeroData = book::heroOf(info);
  const StageUnitScript& unit = *SelectedHeroData->UNIT_SCRIPT;
  DeactiveFomation();
  if (index == alone) {
    lineupInfos.clear();
    rest(alone);
  } else if (index != nowHeroIndex) {
    moving.stop();
    moving = start(MoveHero(std::exchange(nowHeroIndex, index), index));
  }
  HeroName->setText(unit.name);
  FloorImage->setSprite(unit.GetFloorImage());
  middleFigure().setSprite(unit.GetHeroImage(index == alone ? info.skin : 0));
  showArrows();
  setHeroSkin(unit);
  CanvasGroup& cg = *object().get<CanvasGroup>();
  cg.alpha = 1;
  cg.touch = true;
}

void BookHeroLineupPanel::SetData(const std::vector<HeroInfo>& lineup, int itsFormation) {
  lineupInfos = lineup;
  formation = itsFormation;
  for (std::size_t slot = 0; slot < Heroes.size(); ++slot)
    Heroes[slot]->setSprite(StageUnitScript::GET(lineup.at(slot).id)->GetHeroImage(lineup[slot].skin));
  for (int kind = 0; const GameObject& mini : FormationMini) mini->setActive(kind++ == formation);
  rest(book::middleSlot);
  SetData(lineup[book::middleSlot], book::middleSlot);
}

void BookHeroLineupPanel::SetDataBeforeMaintain(bool isBasicData) {
  if (isBasicData) return;
  SetData(lineupInfos.empty() ? shownInfo : lineupInfos.at(std::size_t(nowHeroIndex)), nowHeroIndex);
}

// ---- Carousel

void BookHeroLineupPanel::rest(int index) {
  moving.stop();
  nowHeroIndex = index;
  for (int slot = 0; const Ref<Image>& figure : Heroes)
    figure->object().setActive(slot++ == book::middleSlot || index != alone);
  SelectFormation->setActive(index != alone);
  HeroAnimator->play("move2_3", 1);
  middleFigure().object().toLastSibling();
}

Image& BookHeroLineupPanel::middleFigure() const {
  return *Heroes.at(std::size_t(nowHeroIndex == alone ? book::middleSlot : nowHeroIndex));
}

void BookHeroLineupPanel::showArrows() {
  LeftHeroButton->setActive(nowHeroIndex > 0);
  RightHeroButton->setActive(nowHeroIndex + 1 < int(lineupInfos.size()) && nowHeroIndex != alone);
}

void BookHeroLineupPanel::turn(int from, int to) {
  HeroAnimator->play(format("move{0}_{1}", from + 1, to + 1));
  Heroes.at(std::size_t(to))->object().toLastSibling();
}

void BookHeroLineupPanel::step(int by) {
  const int next = nowHeroIndex + by;
  if (moving.running() || next < 0 || next >= int(lineupInfos.size())) return;
  turn(std::exchange(nowHeroIndex, next), next);
  showArrows();
  moving = start(arrive(by));
}

Sequence BookHeroLineupPanel::arrive(int by) {
  co_await seconds(stepTime);
  SetData(lineupInfos.at(std::size_t(nowHeroIndex)), nowHeroIndex);
  (by < 0 ? OnClickHeroPrevAction : OnClickHeroNextAction)(nowHeroIndex, SelectedHeroData);
}

Sequence BookHeroLineupPanel::MoveHero(int from, int to) {
  for (const int by = to > from ? 1 : -1; from != to; from += by) {
    turn(from, from + by);
    co_await seconds(stepTime);
  }
}

void BookHeroLineupPanel::onPointerDown(const PointerEvent& event) { startPosition = event.pixel.x; }

void BookHeroLineupPanel::onPointerUp(const PointerEvent& event) {
  const float way = event.pixel.x - startPosition;
  if (std::abs(way) > swipe) return step(way > 0 ? -1 : 1);
  const std::string name = event.over ? event.over->name : "";
  if (name == "FormationPanel") return DeactiveFomation();
  if (name == "SelectFormation") return OnClickSelectFomation();
  for (int slot = 0; slot < int(lineupInfos.size()); ++slot)
    if (name == placeOf(slot)) OnClickFormationHero(slot);
}

// ---- Formation

void BookHeroLineupPanel::OnClickSelectFomation() {
  if (lineupInfos.empty() || std::size_t(formation) >= FormationPanel.size()) return;
  SoundManager::instance()->PlayUISound(SoundManager::button_touch);
  if (selectFormation) return DeactiveFomation();
  selectFormation = FormationPanel[std::size_t(formation)];
  selectFormation->setActive(true);
  for (int slot = 0; const HeroInfo& hero : lineupInfos)
    book::showFace(*selectFormation->findByName(placeOf(slot++))->find("Face")->get<Image>(), hero.id);
}

void BookHeroLineupPanel::DeactiveFomation() {
  if (const GameObject open = std::exchange(selectFormation, nullptr)) open->setActive(false);
}

void BookHeroLineupPanel::OnClickFormationHero(int slot) {
  if (lineupInfos.empty()) return;
  SoundManager::instance()->PlayUISound(SoundManager::button_touch);
  SetData(lineupInfos.at(std::size_t(slot)), slot);
  OnClickHeroNextAction(nowHeroIndex, SelectedHeroData);
}

// ---- Skins

void BookHeroLineupPanel::setHeroSkin(const StageUnitScript& unit) {
  std::vector<int> skins{0};
  for (const TableRow<SkinScript>& skin : SkinScript::GET_LIST_FROM_HERO(unit.id)) skins.push_back(skin->ID);
  while (SkinScrollContent->childCount() < int(skins.size()))
    copy(Resources::Load<SceneObject>("HeroFace"), SkinScrollContent);
  for (int i = 0; i < SkinScrollContent->childCount(); ++i)
    SkinScrollContent->child(i)->setActive(i < int(skins.size()));

  heroFaceList.clear();
  for (const int skin : skins) {
    const Ref<HeroFace> face = SkinScrollContent->child(int(heroFaceList.size()))->get<HeroFace>();
    const auto hero = std::make_shared<HeroData>(unit.id, 0, 0);
    if (skin > 0) hero->ApplySkin(skin);
    face->object().name = format("Skin{0}", skin);
    face->SetData(hero);
    face->SetClickAction([this, face] { onClickFace(face); });
    skin == 0 ? face->Selected() : face->Deselected();
    heroFaceList.push_back(face);
  }
}

void BookHeroLineupPanel::SetHeroSkin(int skinId) {
  const auto wears = [skinId](const Ref<HeroFace>& face) { return face->heroData()->GetSkinID() == skinId; };
  const auto face = std::ranges::find_if(heroFaceList, wears);
  onClickFace(face == heroFaceList.end() ? heroFaceList.at(0) : *face);
}

// Ignored during a step of the carousel, as the faces are still those of the previous hero.
void BookHeroLineupPanel::onClickFace(const Ref<HeroFace>& face) {
  const HeroData& hero = *face->heroData();
  if (!lineupInfos.empty() && lineupInfos.at(std::size_t(nowHeroIndex)).id != hero.ID()) return;
  for (const Ref<HeroFace>& other : heroFaceList) other == face ? other->Selected() : other->Deselected();
  HeroName->setText(hero.activeSkinScript ? hero.activeSkinScript->GetNameWithColor() : hero.UNIT_SCRIPT->name);
  middleFigure().setSprite(hero.UNIT_SCRIPT->GetHeroImage(hero.GetSkinID()));
  ChangeHeroSkinEffect->play();
}
