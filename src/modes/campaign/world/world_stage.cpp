#include "modes/campaign/world/world_stage.h"

#include <algorithm>

#include "app/game_master.h"
#include "core/assets/resources.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/theme.h"

using namespace engine;

REGISTER(WorldStage)

namespace {

constexpr const char* inGrey = "<color=#858585FF>{0}</color>";
constexpr const char* asWon = "<color=#FF7900FF>{0}</color>";
constexpr const char* asNotWon = "<color=#FF0000FF>{0}</color>";
constexpr Color roadClosed = Color::rgb(0xE3D5AE);

int stageNowOf(const StageDataScript& stage) { return UserData::Instance()->GetStageNow(stage.ID); }
bool isUnlocked(const StageDataScript& stage) { return GameMaster::Instance()->IsUnlockStage(stage.ID); }

}  // namespace

// Returns percent of the stage; 100 plus the level in a challenge.
int WorldStage::GetStageProgressInt(const StageDataScript& stage, int stageNow) {
  const int challenge = stage.challengeAt(stageNow);
  return challenge > 0 ? 100 + challenge : std::max(stageNow - 1, 0) * 100 / std::max(stage.SubStageCount, 1);
}

int WorldStage::GetStageProgressInt(const StageDataScript& stage) {
  return GetStageProgressInt(stage, stageNowOf(stage));
}

int WorldStage::challengeLevel(const StageDataScript& stage) {
  return std::min(stage.challengeAt(stageNowOf(stage)), StageDataScript::CHALLENGE_MAX);
}

std::string WorldStage::GetStageProgress(const StageDataScript& stage, int stageNow) {
  return std::to_string(GetStageProgressInt(stage, stageNow)) + "%";
}

std::string WorldStage::GetStageProgress(const StageDataScript& stage, bool& isComplete) {
  const int level = challengeLevel(stage);
  isComplete = level == 0 || UserData::Instance()->IsCompleteChallenge(stage.ID, level);
  return GetStageProgress(stage, stageNowOf(stage));
}

std::string WorldStage::GetStageProgressHTML(const StageDataScript& stage) {
  bool isComplete = false;
  const std::string progress = GetStageProgress(stage, isComplete);
  return ZQColor::SetColorHtml(isComplete ? ZQColor::YELLOW : ZQColor::RED, progress);
}

std::string WorldStage::progressOnMap(const StageDataScript& stage, const char* pattern) {
  if (!isUnlocked(stage) || stageNowOf(stage) <= 1) return "";
  bool isComplete = false;
  const std::string progress = format(pattern, GetStageProgress(stage, isComplete));
  if (!UserData::Instance()->IsCompletedStage(stage.ID)) return format(inGrey, progress);
  return format(isComplete ? asWon : asNotWon, progress);
}

std::string WorldStage::nameOnMap(const StageDataScript& stage) {
  return isUnlocked(stage) ? ZQColor::SetColorHtml(ZQColor::YELLOW, stage.Name) : format(inGrey, stage.Name);
}

void WorldStage::UpdateData(int stage_id, const Ref<Material>& grayscale) {
  const TableRow<StageDataScript> stage = StageDataScript::GET(stage_id);
  if (!stage) return;
  const bool unlocked = isUnlocked(*stage), won = UserData::Instance()->IsCompletedStage(stage_id);

  heroImage->setSprite(stage->GetHeroImage());
  Floor->setSprite(Resources::Load<Sprite>("race/floor_" + std::to_string(int(stage->GetRace()))));
  for (const Ref<Image>& image : {heroImage, Floor}) image->setMaterial(unlocked ? nullptr : grayscale);
  if (Trail) Trail->setColor(unlocked ? themeColor("reward") : roadClosed);

  Name->setText(nameOnMap(*stage));
  Percent->setText(progressOnMap(*stage, "{0}"));
  Percent->object().setActive(!Percent->text().empty());
  LockImage->setActive(!unlocked);
  NextMark->setActive(unlocked && !won);
  WonMark->setActive(unlocked && won);
}

void WorldStage::showSelected(bool selected) { Border->setActive(selected); }
