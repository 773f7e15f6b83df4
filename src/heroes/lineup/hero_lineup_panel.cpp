#include "heroes/lineup/hero_lineup_panel.h"

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_3d_viewer.h"
#include "heroes/hero_prt.h"

using namespace engine;

REGISTER(HeroLineupPanel)

namespace {

constexpr Vec2 firstCard{-304, -27};
constexpr float cardStep = 152, cardScale = 1.25f;
constexpr Color plainDot{1, 1, 1, 1}, selectedDot{1, 0.5f, 0, 1};
constexpr float lockedFormationAlpha = 0.4f;

}  // namespace

void HeroLineupPanel::onCreated() {
  const GameObject prototype = Resources::Load<SceneObject>("HeroPRT");
  for (std::size_t slot = 0; slot < heroPRT.size(); ++slot) {
    const GameObject card = copy(prototype, infos);
    card->name = "Slot" + std::to_string(slot);
    card->rectangle()->setAnchor(Anchor{});
    card->rectangle()->setAnchoredPosition(firstCard + Vec2(cardStep * float(slot), 0));
    card->setLocalScale(Vec3(cardScale));
    heroPRT[slot] = card->get<HeroPRT>();
  }
  listen(Hero3DViewer::OnEndUpgradeEffectEvent, &HeroLineupPanel::upgraded);
}

void HeroLineupPanel::onEnabled() {
  for (const Ref<HeroPRT>& card : heroPRT) card->UpdateData();
  greyLockedFormations();
}

void HeroLineupPanel::SetData(LineupManager::KIND new_kind, SlotAction click_action, NoticeAction notice_action) {
  kind = new_kind;
  noticeTextSettingAction = std::move(notice_action);
  for (int slot = 0; slot < LineupManager::MEMBEM_MAX; ++slot) {
    const auto hero = LineupManager::Instance()->GetLineup(kind, slot);
    HeroPRT& card = *heroPRT[std::size_t(slot)];
    card.SetData(hero, true);
    card.SetClickAction([this, click_action, hero, slot] {
      select(slot);
      click_action(hero, slot);
    });
  }
  LineupTitle->setText(Lang::MSG(nameOf(kind)));
  showPower();
  showFormation();
}

void HeroLineupPanel::showPower() {
  int power = 0;
  for (const auto& hero : LineupManager::Instance()->GetLineup(kind, false)) power += hero ? hero->Power : 0;
  PowerText->setText(written(power));
}

// ---- Slots

void HeroLineupPanel::select(int slot) {
  if (selectedHeroPrtIndex >= 0) heroPRT[std::size_t(selectedHeroPrtIndex)]->Unselected();
  selectedHeroPrtIndex = slot;
  heroPRT[std::size_t(slot)]->Selected();
  showFormation();
}

// Fills a gap behind the first slot before the first slot itself, unless the second is empty as well.
void HeroLineupPanel::SelectEmptySlot(bool orFirst) {
  for (std::size_t slot = 1; slot < heroPRT.size(); ++slot)
    if (heroPRT[slot]->IsEmpty()) return heroPRT[heroPRT[slot - 1]->IsEmpty() ? slot - 1 : slot]->OnClick();
  if (orFirst) heroPRT.front()->OnClick();
}

// ---- Formations

void HeroLineupPanel::showFormation() {
  const int formation = LineupManager::Instance()->GetFormation(kind);
  for (std::size_t i = 0; i < FormationMini.size(); ++i) {
    SceneObject& plan = *FormationMini[i];
    plan.setActive(int(i) == formation);
    for (int slot = 0; slot < plan.childCount(); ++slot)
      plan.child(slot)->get<Graphic>()->setColor(slot == selectedHeroPrtIndex ? selectedDot : plainDot);
  }
}

// Greys out the formations that the player's grade of sync hasn't opened yet.
void HeroLineupPanel::greyLockedFormations() {
  for (int i = 0; i < FormationList->childCount(); ++i)
    FormationList->child(i)->get<CanvasGroup>()->alpha =
        UserData::Instance()->GetSyncIndex() < i ? lockedFormationAlpha : 1;
}

void HeroLineupPanel::OnClickSelectFormation() {
  if (FormationList->active()) return CloseFormationList();
  greyLockedFormations();
  infos->setActive(false);
  FormationList->setActive(true);
}

void HeroLineupPanel::CloseFormationList() {
  infos->setActive(true);
  FormationList->setActive(false);
  noticeTextSettingAction("");
}

void HeroLineupPanel::OnClickFormation(int index) {
  if (index == LineupManager::Instance()->GetFormation(kind)) return CloseFormationList();
  LineupManager::Instance()->SetFormation(
      kind, index, whileAlive([this, index](bool isSet) {
        if (!isSet)
          return noticeTextSettingAction(
              format(Lang::MSG("LINEUP_FORMATION_CONDITION"), UserData::SYNC_WITH_COLOR(index)));
        showFormation();
        CloseFormationList();
      }));
}
