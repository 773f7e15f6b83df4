#include "battle/hud/battle_loading_scene_prefab.h"

#include "app/game_master.h"
#include "battle/hud/battery_saving_manager.h"
#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "engine/base/format.h"
#include "engine/data/pictures.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/user_banner.h"

using namespace engine;

REGISTER(BattleLoadingScenePrefab)

namespace {

using Names = BattleLoadingScenePrefab::Names;

// Data of the next battle.
GameMaster::SceneType kind = GameMaster::UIFLOW;
BattleLoadingScenePrefab::Info battle;

void showLine(const Ref<Text>& label, const std::string& line) {
  label->object().setActive(!line.empty());
  label->setText(line);
}

void showFaces(const std::vector<Ref<Image>>& images, const Names& faces) {
  for (std::size_t i = 0; i < images.size(); ++i) {
    const bool there = i < faces.size() && !faces[i].empty();
    images[i]->object().setActive(there);
    images[i]->setSprite(there ? Resources::Load<Sprite>("face/f_" + faces[i]) : nullptr);
  }
}

}  // namespace

void BattleLoadingScenePrefab::SetInfo(GameMaster::SceneType sceneType, Info info) {
  kind = sceneType;
  battle = std::move(info);
}

void BattleLoadingScenePrefab::Init() {
  const bool saving = BatterySavingManager::Instance()->IsSavingMode();
  LoadingScene->setActive(!saving);
  LoadingSceneSavingMode->setActive(saving);
  if (saving) return showSavingMode();

  const bool duel = kind == GameMaster::LEAGUE || kind == GameMaster::FRIENDLY;
  const bool summon = kind == GameMaster::WARISLAND_SUMMON, defence = kind == GameMaster::WARISLAND_DEFENCE;
  Title->setActive(!duel);
  showLine(FirstLineLabel, battle.firstLine);
  showLine(SecondLineLabel, battle.secondLine);

  EnvironmentImage->object().setActive(battle.environment > 0);
  if (battle.environment > 0)
    EnvironmentImage->setSprite(Resources::Load<Sprite>("stage/stage_env_" + std::to_string(battle.environment)));

  WorldBoss->setActive(kind == GameMaster::STAGE);
  showFaces(WorldBosses, battle.enemies);
  showDuel(duel);
  SummonImage->setActive(summon);
  for (const GameObject& boss : SummonImages) boss->setActive(boss->name == battle.boss);
  DefenceBosses->setActive(defence);

  IconWorld->setActive(kind == GameMaster::STAGE);
  IconLeague->setActive(duel);
  IconWarIsLand->setActive(summon || defence);
  IconConquest->setActive(kind == GameMaster::CONQUEST);
}

void BattleLoadingScenePrefab::showDuel(bool isDuel) {
  for (const GameObject& part : {VSGameObject, LeftUserInfo, RightUserInfo}) part->setActive(isDuel);
  if (!isDuel) return;
  LeftBanner->SetData(battle.left.banner);
  RightBanner->SetData(battle.right.banner);
  showFaces(LeftHeroes, battle.left.faces);
  showFaces(RightHeroes, battle.right.faces);
}

// Shows the number of the next repeated battle, as in "3/10".
void BattleLoadingScenePrefab::showSavingMode() {
  const GameMaster& master = *GameMaster::Instance();
  const int last = master.GetLastRetryCount(), remaining = master.GetRetryCount();
  const std::string count = format("{0}/{1}", last - remaining + 1, last + 1);
  SavingModeDesc->setText(format(Lang::MSG("REPEAT_BATTLE_COUNT"), count) + " " + Lang::MSG("LOADING_BATTLE"));
}
