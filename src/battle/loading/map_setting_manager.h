// Sets up every battle, a little each frame: sends both teams over the command bus, reads the map, has all units
// placed, and hands over to the play controller. Afterwards it keeps the stage's records.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/loading/i_setting_manager.h"
#include "core/base/game_object.h"
#include "data/player/hero_info.h"

class CommandParameters;
class HeroData;
class SettingPanel;
namespace commands {
struct DuelNames;
}

class MapSettingManager : public engine::Component {
  COMPONENT(MapSettingManager, engine::Component)
  using HeroInfos = std::vector<HeroInfo>;

  MapJsonManager::SaveFileClass save;
  MapJsonManager::StageData& stage = save.S;
  std::optional<MapJsonManager::CameraData> cameraData;
  engine::Ref<SettingPanel> settingPanel;  // set by the battle's menu

  // The set-up begins by itself with the next frame.
  virtual void Init(std::unique_ptr<ISettingManager> manager);
  void LoadMapFile(const std::string& fileName);
  // Whether the set-up has ended: the battle can begin, or loading has failed.
  bool hasEnded() const;

  // Called during the battle.
  engine::Sequence LoadingActor(int wave);  // places a later wave, which waits to be started
  void CreateSupplyBox();                   // unless there is one already

  // For code that creates a unit.
  static void SetDialog(const GameObject& unit);
  static void PreloadUnit(const HeroData& data, const GameObject& unit);
  static void preloadUnitID(const HeroData& data);  // also preloads the model, for a unit that comes later

  // Teams are sent as twelve numbers per hero, so that a replay can rebuild them from the battle log alone.
  static HeroInfos GetHeroInfos(const std::vector<engine::SharedRef<HeroData>>& lineup);
  static std::string GetHeroInfoToString(const HeroInfos& infos);
  // Empty, with a warning in the log, if the values are invalid.
  static HeroInfos GetStringToHeroInfo(const CommandParameters& p);
  void commandBlueInfo(const CommandParameters& p);
  void commandRedInfo(const CommandParameters& p);  // continues the set-up
  void commandLeagueInfo(const commands::DuelNames& names);
  HeroInfos blueInfos;
  HeroInfos redInfos;  // empty, except against players

  void onStarted() override;

 private:
  void InitCommandManager();
  engine::Sequence coPreloadUI();
  static void preloadFightSounds();
  engine::Sequence Loading();
  void setStageInfo(bool isWaveType);
  engine::Sequence coSetMap();
  engine::Sequence coSetHeros(bool isBlue, engine::Vec3 centre);
  void SetCameraData(int type);
  engine::Sequence coSetPlace();
  engine::Sequence coSetInteraction();
  std::vector<ISettingManager::Placements> placeList() const;
  int getCreateCount(int groups) const;
  MapJsonManager::SupplyBoxLocationData GetRandomSupplyBoxPosition() const;

  std::unique_ptr<ISettingManager> settingManager;
  engine::SequenceHandle loading, placing;
};
