#include "modes/campaign/drops/environment_popup_manager.h"

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/ui/variable_screen.h"
#include "core/ui/zq_color.h"
#include "data/player/user_record.h"
#include "data/tables/summon_script.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "modes/campaign/world/world_stage.h"

using namespace engine;

REGISTER(EnvironmentPopupManager)

namespace {

std::string nameOf(StageDataScript::ENV weather) { return Lang::MSG(format("ENVIRONMENT{0}", int(weather))); }
std::string descOf(StageDataScript::ENV weather) { return Lang::MSG(format("ENVIRONMENT{0}_DESC", int(weather))); }
std::string lossOf(float factor) { return format("{0:0}%", 100 - factor * 100); }

}  // namespace

Ref<EnvironmentPopupManager> EnvironmentPopupManager::OpenPopup(ENVIRONMENT_POPUP_KIND kind) {
  const auto popup = findFirst<EnvironmentPopupManager>(SceneObject::Search::All);
  if (!popup) return nullptr;
  for (std::size_t i = 0; i < popup->EnviromentPopups.size(); ++i)
    popup->EnviromentPopups[i]->setActive(int(i) == kind);
  popup->object().get<VariableScreen>()->Show();
  return popup;
}

void EnvironmentPopupManager::SetEnvironmentPopup(ENVIRONMENT_POPUP_KIND kind, const StageDataScript* stage) {
  if (kind == CHALLENGE && stage) SetChallengePopup(*stage);
  if (kind == SUMMON) SetSummonPopup();
  if (kind == DEFENCE) SetDefencePopup();
}

void EnvironmentPopupManager::SetChallengePopup(const StageDataScript& stage) {
  const Ref<EnvironmentPopupManager> popup = OpenPopup(CHALLENGE);
  if (!popup) return;
  popup->challengeEnviroment->setSprite(stage.GetEnvImage());
  popup->challengeEnviromentName->setText(nameOf(stage.Env));
  popup->challengeEnviromentDesc->setText(descOf(stage.Env));
  popup->showLevels(stage);
}

void EnvironmentPopupManager::showLevels(const StageDataScript& stage) const {
  const int present = WorldStage::challengeLevel(stage);
  for (std::size_t i = 0; i < std::min(challengeValues.size(), stage.EnvValue.size()); ++i) {
    const Color color = ZQColor::GetColor(int(i) + 1 == present ? ZQColor::NORMAL : ZQColor::NORMAL_DARK);
    challengeValues[i]->setText("-" + lossOf(stage.EnvValue[i]));
    challengeValues[i]->setColor(color);
    challengeRates.at(i)->setColor(color);
  }
}

void EnvironmentPopupManager::SetSummonPopup() {
  const TableRow<SummonScript> boss = SummonScript::GET(UserRecord::Instance()->SummonID);
  const Ref<EnvironmentPopupManager> popup = boss ? OpenPopup(SUMMON) : nullptr;
  if (!popup) return;
  const bool isCalm = boss->envKind == StageDataScript::NONE;
  popup->summonEnviroment->object().setActive(!isCalm);
  if (!isCalm)
    popup->summonEnviroment->setSprite(Resources::Load<Sprite>(format("stage/stage_env_{0}", int(boss->envKind))));
  popup->summonEnviromentName->setText(nameOf(boss->envKind) + ":");
  popup->summonEnviromentDesc->setText(descOf(boss->envKind) + (isCalm ? "" : " " + lossOf(boss->envValue)));
}
