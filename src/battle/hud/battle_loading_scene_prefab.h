// What the loading panel of a battle tells of it: where it takes place and against whom. It stands beside the
// LoadingScenePrefab.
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
    int environment = 0;       // 0: none to tell of
    Names enemies{};           // their models; the first stands there in full
    std::string boss{};        // of a raid: its model
    Duellist left{}, right{};  // of a duel
  };
  // For the next battle; kept until it is told anew.
  static void SetInfo(SceneTypes::SceneType sceneType, Info info);
  // Shows it. Runs by itself for a new panel.
  void Init();

  GameObject LoadingScene, LoadingSceneSavingMode;  // one of both
  engine::Ref<engine::Text> SavingModeDesc;
  engine::Ref<engine::Text> FirstLineLabel, SecondLineLabel;
  GameObject VSGameObject;
  GameObject Title;  // not of a duel
  GameObject IconWorld, IconLeague, IconWarIsLand, IconConquest;
  engine::Ref<engine::Image> EnvironmentImage;
  engine::Ref<engine::Image> Leader, LeftLeader, RightLeader;  // of the enemies, and of a duel's sides
  GameObject WorldBoss, LeftUserInfo, RightUserInfo, SummonImage, DefenceBosses;
  std::vector<engine::Ref<engine::Image>> WorldBosses, LeftHeroes, RightHeroes;
  engine::Ref<UserBanner> LeftBanner, RightBanner;
  std::vector<GameObject> SummonImages;  // named after the bosses' models
  FIELDS(LoadingScene, LoadingSceneSavingMode, SavingModeDesc, FirstLineLabel, SecondLineLabel, VSGameObject, Title,
         IconWorld, IconLeague, IconWarIsLand, IconConquest, EnvironmentImage, Leader, LeftLeader, RightLeader,
         WorldBoss, LeftUserInfo, RightUserInfo, SummonImage, DefenceBosses, WorldBosses, LeftHeroes, RightHeroes,
         LeftBanner, RightBanner, SummonImages)

  void onStarted() override { Init(); }

 private:
  void showSavingMode();
  void showDuel(bool isDuel);
};
