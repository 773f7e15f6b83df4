#include "battle/hud/battle_manager.h"

#include "battle/buffs/stage_buff_handler.h"
#include "battle/chain/chain_attack_result_ui.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/camera_manager.h"
#include "battle/hud/battle_actor.h"
#include "battle/hud/battle_hero_info.h"
#include "battle/hud/battle_menu.h"
#include "battle/hud/battle_slot.h"
#include "battle/hud/battle_title.h"
#include "battle/loading/battle_loader.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/ui/popup.h"
#include "core/ui/popup_message.h"
#include "engine/ui/button.h"

using namespace engine;

REGISTER(BattleManager)

namespace {

constexpr int slotCount = 5;

Buffs buffsOfHero(int heroNo) {
  const StageBuffHandler& handler = *battle::heroes()->heros.at(std::size_t(heroNo))->get<StageBuffHandler>();
  Buffs all;
  handler.getActiveBuffsOut(all);
  all.insert(all.end(), handler.getPassiveBuffs().begin(), handler.getPassiveBuffs().end());
  return all;
}

const SharedRef<HeroData>& heroOf(const SceneObject& unit) { return unit.get<StageUnitStatus>()->GetHeroData(); }

}  // namespace

BattleManager::BattleManager() = default;
BattleManager::~BattleManager() = default;

void BattleManager::onCreated() {
  bottomBar = object().findByName("BottomBar");
  battleMenu = object().getInChildren<BattleMenu>();
  battleTitle = object().getInChildren<BattleTitle>();
  battleActors = object().getInChildren<BattleActors>();
  chainAttackResultUI = object().getInChildren<ChainAttackResultUI>();
  closeInfoButton = object().findByName("CloseInfoButton")->get<Button>();
  closeInfoButton->clicked.add(this, &BattleManager::CloseHeroInfo);
  closeInfoButton->object().add<Popup>()->CloseAction = [this] { CloseHeroInfo(); };
  for (int i = 0; i < slotCount; ++i) {
    const Ref<BattleSlot> made = bottomBar->find("BattleSlot" + std::to_string(i))->get<BattleSlot>();
    made->Init();
    made->SetHeroInfoClickAction([this, i] { openHeroInfo(i); });
    battleSlot.push_back(made);
  }
  HideChainAttackResultUI();
}

void BattleManager::Load(std::unique_ptr<BattleLoader::Loader> loader) {
  battleLoader = std::move(loader);
  battleLoader->CreateFactoryManager(object());
  battleMenu->Init();
  battleMenu->ChangeCameraEvent.add([] { battle::camera()->switchCameraFix(); });
  battleMenu->ChangeCameraEvent.add(battleMenu.get(), &BattleMenu::SetCameraButtonImage);
  battleLoader->InitMenu(*battleMenu);
  battleLoader->InitTitleUI(*battleTitle);
}

void BattleManager::SetHero(const GameObject& unit, const SharedRef<HeroData>& heroData, int heroNo) {
  if (const Ref<BattleSlot> its = slot(heroNo))
    its->Load(unit && heroData ? battleActors->SetHero(unit, heroData) : nullptr);
}

int BattleManager::GetFormation() const { return battleLoader->GetFormation(); }
void BattleManager::InitChainAttack() { battleLoader->InitChainAttack(); }

void BattleManager::InitSection(int count) { battleTitle->InitSection(count); }
void BattleManager::UpdateSectionUI(int count) { battleTitle->UpdateSectionUI(count); }
void BattleManager::UpdateWaveUI(int count) { battleTitle->UpdateWaveUI(count); }
void BattleManager::UpdateTimer(float time) { battleTitle->UpdateTimer(time); }
void BattleManager::InitMobInfo(const Ref<StageUnitStatus>& status) { battleTitle->InitMobInfo(status); }
void BattleManager::TurnOnMobInfo() { battleTitle->TurnOnMobInfo(); }
void BattleManager::InitSummonParts(int count) { battleTitle->InitSummonParts(count); }
void BattleManager::SetSummonPart(int index, const std::string& spritePath, const Ref<StageUnitStatus>& status) {
  battleTitle->SetSummonPart(index, spritePath, status);
}
void BattleManager::UpdateEnviroment(int kind) { battleTitle->InitEnviromentEffect(kind); }
void BattleManager::InitPVPTitle(const std::string& blueName, const std::string& redName) {
  battleTitle->InitPVPTitle(blueName, redName);
}
void BattleManager::SetSyncText(int syncRate) { battleTitle->SetSyncText(syncRate); }

void BattleManager::ClickPauseButton() { battleMenu->ClickPauseButton(); }
bool BattleManager::IsLockPauseButton() const { return battleMenu->IsLockPauseButton; }
void BattleManager::ClickExitButton() { battleMenu->ClickExitButton(); }
void BattleManager::ClickQuestionExitButton() { battleMenu->ClickQuestionExitButton(); }
void BattleManager::ClickRetryButton() { battleMenu->ClickRetryButton(); }
void BattleManager::PlayAutoRetry() { battleMenu->PlayAutoRetry(); }
std::string BattleManager::titleOfRun(int wins, int defeats) const { return battleLoader->titleOfRun(wins, defeats); }
void BattleManager::ClickBatterySavingButton() { battleMenu->ClickBatterySavingButton(); }
void BattleManager::CloseSettingPanel() { battleMenu->TimeStopPanel->setActive(false); }

void BattleManager::CloseExitPopup() {
  if (battleLoader && battleLoader->exitMessage) battleLoader->exitMessage->clickClose();
}

Ref<BattleSlot> BattleManager::slot(int index) const {
  return index >= 0 && index < int(battleSlot.size()) ? battleSlot[std::size_t(index)] : nullptr;
}

template <class Visit>
void BattleManager::forEachSlot(Visit visit) const {
  for (const Ref<BattleSlot>& each : battleSlot)
    if (each) visit(*each);
}

// Also closes a hero's information: its close button covers the field, and would take the next touch.
void BattleManager::setBottomBarActive(bool active) {
  if (!active) CloseHeroInfo();
  bottomBar->setActive(active);
}

void BattleManager::openHeroInfo(int index) {
  if (index == heroInfoIndex) return CloseHeroInfo();
  CloseHeroInfo();
  slot(index)->HeroInfo(buffsOfHero(index));
  if (!slot(index)->battleHeroInfo->isActive) return;  // the slot shows its chain button instead
  heroInfoIndex = index;
  closeInfoButton->object().setActive(true);
}

void BattleManager::CloseHeroInfo() {
  if (heroInfoIndex == -1) return;
  forEachSlot([](BattleSlot& each) { each.HeroInfo(std::nullopt); });
  heroInfoIndex = -1;
  closeInfoButton->object().setActive(false);
}

void BattleManager::RefreshBuffInfo() {
  if (const Ref<BattleSlot> open = slot(heroInfoIndex)) open->OnRefreshBuff();
}

void BattleManager::ShowChainAttackResultUI(const GameObject& actor1, const GameObject& actor2,
                                            const GameObject& actor3, int damage1, int damage2, int damage3) {
  int count = 0;
  for (const auto& [actor, damage] : {std::pair(actor1, damage1), {actor2, damage2}, {actor3, damage3}})
    if (actor) chainAttackResultUI->SetFace(count++, heroOf(*actor), damage);
  chainAttackResultUI->SetCount(count);
  chainAttackResultUI->object().setActive(true);
}

void BattleManager::ShowChainAttackResultUISkip(const GameObject& actor1, const GameObject& actor2,
                                                const GameObject& actor3, int damage1, int damage2, int damage3) {
  chainAttackResultUI->SetCount(bool(actor1) + bool(actor2) + bool(actor3));
  chainAttackResultUI->object().setActive(true);
  int place = 0;
  for (const auto& [actor, damage] : {std::pair(actor1, damage1), {actor2, damage2}, {actor3, damage3}})
    if (actor) chainAttackResultUI->SetFaceDelay(place++, heroOf(*actor), damage);
}

void BattleManager::SetDefaultSpeedAnimation() { chainAttackResultUI->SetDefaultSpeedAnimation(); }
void BattleManager::HideChainAttackResultUI() { chainAttackResultUI->object().setActive(false); }
void BattleManager::SetChainAttackResultUILayer(int layer) {
  chainAttackResultUI->object().parent()->setLayerOfTree(layer);
}

void BattleManager::SetChainButton(int index, std::function<void()> action) {
  slot(index)->SetChainButton(std::move(action));
}

void BattleManager::TurnChainButton(int index) {
  if (index < 0 || BattleSlot::IsInteractionMode())
    return forEachSlot([](BattleSlot& each) { each.TurnChainButton(false); });
  if (index == heroInfoIndex) CloseHeroInfo();
  slot(index)->TurnChainButton(true);
}

void BattleManager::SetInteractionClickAction(const std::function<void(const SharedRef<HeroData>&)>& action) {
  forEachSlot([&action](BattleSlot& each) { each.SetInteractionClickAction(action); });
}

// With `isOn` false the button stays visible, but grey and disabled: the interactive objects are gone.
void BattleManager::SetInteractionButton(bool isOn) {
  Button& button = *battleMenu->InteractionButton;
  if (isOn) return button.object().setActive(true);
  for (const Ref<Graphic>& part : button.object().getAllInChildren<Graphic>())
    part->setMaterial(battle::hub()->grayscaleMat);
  button.setInteractable(false);
}

void BattleManager::TurnInteractionMode(int index, bool isOn) {
  if (const Ref<BattleSlot> its = slot(index)) its->TurnInteractionMode(isOn);
}
