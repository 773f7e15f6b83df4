/*
 * Fills the bar at the top of the battle screen. InitPVETitle or InitPVPTitle selects the layout
 * and with it the labels of the timer; a time set earlier is held in shownSeconds and drawn then.
 * Bosses and their parts are coloured through listeners on the HP event of their status.
 * InitMobInfo has to precede TurnOnMobInfo, and InitSummonParts has to precede SetSummonPart.
 */
#include "battle/hud/battle_title.h"

#include "battle/loading/battle_mode.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/assets/object_pool.h"
#include "core/assets/resources.h"
#include "core/ui/face_sprite.h"
#include "data/player/user_data.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/battles.h"

using namespace engine;

REGISTER(BattleTitle)

namespace {

constexpr float bossFaceFade = 0.5f;  // seconds

// Whether the battle consists of rounds. Then it has no time limit as a whole, and the timer is set to 0 at first.
bool hasRounds() { return battleMode().isDefence; }

LoadingPrefabs& cache() { return *ObjectPool::Instance()->loadingprefabs; }

}  // namespace

void BattleTitle::InitPVETitle(const std::string& title) {
  showFace(false);
  titleText->setText(title);
  if (hasRounds()) UpdateTimer(0);
}

void BattleTitle::InitPVPTitle(const std::string& blueName, const std::string& redName) {
  showFace(true);
  blueTeamName->setText(blueName);
  redTeamName->setText(redName);
}

// Also draws the timer, because the time limit is set before the layout.
void BattleTitle::showFace(bool isPVP) {
  PVETitle->setActive(!isPVP);
  PVPTitle->setActive(isPVP);
  // Starts with the player's own sync, so a call of SetSyncText with a rate must come after the
  // layout is chosen, or it is overwritten here.
  SetSyncText();
  timeTexts = isPVP ? PVPTimeTexts : PVETimeTexts;
  drawTimer();
}

void BattleTitle::SetSyncText() { syncText->setText(UserData::Instance()->GetSync()); }
void BattleTitle::SetSyncText(int rate) { syncText->setText(UserData::SYNC_WITH_COLOR_FOR_RATE(rate)); }

void BattleTitle::InitEnviromentEffect(int kind) {
  enviromentImage->object().setActive(kind >= 1);
  if (kind >= 1) enviromentImage->setSprite(cache().getSprite("stage/stage_env_" + std::to_string(kind)));
}

// Cuts off fractions and shows negative times as 0: 59.9 gives 59. The labels are redrawn only
// when the whole second changes, so this can be called often at little cost.
void BattleTitle::UpdateTimer(float time) {
  const int whole = int(std::max(time, 0.f));
  if (std::exchange(shownSeconds, whole) != whole) drawTimer();
}

// Minutes and seconds take two digits each, one digit per label: 125 seconds become "0205". Before
// a layout is chosen timeTexts is empty, and nothing is drawn.
void BattleTitle::drawTimer() {
  const std::string digits = format("{0:D2}{1:D2}", shownSeconds / 60, shownSeconds % 60);
  for (std::size_t i = 0; i < timeTexts.size(); ++i) timeTexts[i]->setText(digits.substr(i, 1));
}

// Puts a line between neighbouring areas: a count of 3 gives area, line, area, line, area. Only
// the areas are stored, so that the number of a section leads directly to its index.
void BattleTitle::InitSectionImage(int count) {
  for (int i = 0; i < count; ++i) {
    if (i > 0) copy(cache().getPrefab("waveLine"), waveUI);
    waveAreas.push_back(copy(cache().getPrefab("waveArea"), waveUI));
  }
  UpdateWaveCount(1);
  waveUI->setActive(true);
}

// Turns on the first child of the area. Nothing turns it off again, so sections already passed
// stay lit. Numbers outside the bar are ignored.
void BattleTitle::UpdateWaveCount(int count) {
  if (count >= 1 && count <= int(waveAreas.size())) waveAreas[std::size_t(count - 1)]->child(0)->setActive(true);
}

void BattleTitle::InitRoundText(int round) {
  UpdateRoundText(round);
  roundText->object().parent()->setActive(true);
}

void BattleTitle::UpdateRoundText(int count) { roundText->setText(std::to_string(count)); }

void BattleTitle::TurnOnMobInfo() {
  if (!mobStatus) return;
  mobImage->setMaterial(nullptr);
  mobImage->setSprite(faceSprite(mobStatus->getUnit()->prefab));
  colourByHP(mobImage, mobStatus);
  mobStatus->UpdateCurrentHPEvent.add(this, &BattleTitle::RefreshSuperMonsterHP);
  // The event reports only later changes, so the first value is drawn by hand.
  RefreshSuperMonsterHP();
  mobHP->object().setActive(true);
  mobImage->object().setActive(true);
  // Makes the face transparent at once, so that the next fade starts from nothing.
  mobImage->fade(0, 0);
  mobImage->fade(1, bossFaceFade);
}

void BattleTitle::RefreshSuperMonsterHP() {
  const int rate = bossShareLeft(mobStatus->GetCurrentHP(), mobStatus->GetBaseHP());
  mobHP->setText(std::to_string(rate) + "%");
}

// Parts0 is part of the scene and serves as the template: a count of 3 adds Parts1 and Parts2. The
// copies stay hidden until SetSummonPart gives them a picture.
void BattleTitle::InitSummonParts(int count) {
  parts = {SummonParts->find("Parts0")};
  for (int i = 1; i < count; ++i) {
    parts.push_back(copy(parts.front(), SummonParts));
    parts.back()->name = "Parts" + std::to_string(i);
    parts.back()->setActive(false);
  }
  SummonParts->setActive(true);
}

void BattleTitle::SetSummonPart(int index, const std::string& spritePath, const Ref<StageUnitStatus>& status) {
  // at() throws if the index is not below the count given to InitSummonParts.
  const GameObject& part = parts.at(std::size_t(index));
  part->get<Image>()->setSprite(Resources::Load<Sprite>(spritePath));
  colourByHP(part->get<Image>(), status);
  part->setActive(true);
}

// Colours the image now and again after each change of HP. The lambda holds its own references to
// image and status, because it runs long after this call.
void BattleTitle::colourByHP(const Ref<Image>& image, const Ref<StageUnitStatus>& status) {
  const auto colour = [this, image, status] { status->UpdateUIHPColor(grayscale, image); };
  colour();
  status->UpdateCurrentHPEvent.add(this, colour);
}
