// The information on a battle's loading panel: the place and the opponents. Stands beside the LoadingScenePrefab
// component.
#pragma once

#include <string>
#include <vector>

#include "battle/loading/scene_type.h"
#include "core/base/game_object.h"

class UserBanner;

class BattleLoadingScenePrefab : public engine::Component {
  COMPONENT(BattleLoadingScenePrefab, engine::Component)
  using Names = std::vector<std::string>;
  struct Duellist {
    std::string banner;
    Names faces;
  };
  struct Info {
    std::string firstLine{}, secondLine{};
    int environment = 0;       // 0: none
    Names enemies{};           // names of their models
    std::string boss{};        // name of a raid boss's model
    Duellist left{}, right{};  // the two sides of a duel
  };
  // Sets the information for the next battle. It stays until the next call.
  static void SetInfo(SceneTypes::SceneType sceneType, Info info);
  // Shows the information. A new panel calls this itself.
  void Init();

  GameObject LoadingScene, LoadingSceneSavingMode;  // only one of them is shown
  engine::Ref<engine::Text> SavingModeDesc;
  engine::Ref<engine::Text> FirstLineLabel, SecondLineLabel;
  GameObject VSGameObject;
  GameObject Title;  // hidden in duels
  GameObject IconWorld, IconLeague, IconWarIsLand, IconConquest;
  engine::Ref<engine::Image> EnvironmentImage;
  GameObject WorldBoss, LeftUserInfo, RightUserInfo, SummonImage, DefenceBosses;
  std::vector<engine::Ref<engine::Image>> WorldBosses, LeftHeroes, RightHeroes;
  engine::Ref<UserBanner> LeftBanner, RightBanner;
  std::vector<GameObject> SummonImages;  // named after the bosses' models
  FIELDS(LoadingScene, LoadingSceneSavingMode, SavingModeDesc, FirstLineLabel, SecondLineLabel, VSGameObject, Title,
         IconWorld, IconLeague, IconWarIsLand, IconConquest, EnvironmentImage, WorldBoss, LeftUserInfo, RightUserInfo,
         SummonImage, DefenceBosses, WorldBosses, LeftHeroes, RightHeroes, LeftBanner, RightBanner, SummonImages)

  void onStarted() override { Init(); }

 private:
  void showSavingMode();
  void showDuel(bool isDuel);
};
