// The hub of a battle, on the object "Manager": its managers, the layers of its interface, its walls, and the templates
// that many parts of the battle use.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class BattleManager;
class BattleTargetManager;
class BuffManager;
class BuffTextManager;
class ChainAttackManager;
class DeathDirecting;
class EnvironmentManager;
class EventSceneHandler;
class GameTimeManager;
class HeroData;
class InteractionManager;
class MobAppearDirection;
class PlacementManager;
class ResultUIManager;
class SkillMessage;
class SkillRangeManager;
class ThumbnailManager;
class SoundManager;
class StageUnitController;
class StageUnitScript;
class WorldMapSettingManager;
class WorldStageDirectionManager;

class StageResourceManager : public engine::Component {
  COMPONENT(StageResourceManager, engine::Component)

  engine::Ref<BattleManager> battleManager;
  engine::Ref<StageUnitController> unitController;
  engine::Ref<PlacementManager> placementmanager;
  engine::Ref<BattleTargetManager> targetmanager;
  engine::Ref<BuffManager> buffmanager;
  engine::Ref<BuffTextManager> bufftextmanager;
  engine::Ref<SkillMessage> skillmessage;
  engine::Ref<SkillRangeManager> skillrangemanager;
  engine::Ref<ThumbnailManager> thumbnailmanager;
  engine::Ref<ChainAttackManager> chainAttackManager;
  engine::Ref<GameTimeManager> gameTimeManager;
  engine::Ref<EnvironmentManager> enviromentmanager;
  engine::Ref<MobAppearDirection> mobAppearDirection;
  engine::Ref<EventSceneHandler> stageEvent;
  engine::Ref<SoundManager> soundMananger;
  engine::Ref<WorldMapSettingManager> worldMapSettingManager;          // in the world campaign only
  engine::Ref<WorldStageDirectionManager> worldStageDirectionManager;  // in scenes with scenery that moves
  engine::Ref<InteractionManager> interactionManager;                  // on maps with crystals
  void SetInteractionManager();

  // Templates of floating numbers and effects.
  GameObject HeroFxNumber, HeroFxNumberCritical, HeroFxNumberStrength;
  GameObject MobFxNumber, MobFxNumberCritical, MobFxNumberStrength;
  GameObject FxNumberMiss, KnockDownFxNumber, ChainAttackFxNumber, BuffText;
  GameObject ExitEffect, AppearEffect;

  // Shader and textures with which dead units dissolve; the ramp is chosen by the unit's race.
  static constexpr const char* shader = "Dissolving";
  engine::Ref<engine::Texture> SliceGuide;
  engine::Ref<engine::Texture> BurnRamp_ALL_VIOLET, BurnRamp_HISTORY_RED, BurnRamp_MYTHOLOGY_BLUE,
      BurnRamp_LITERATURE_GREEN;
  engine::Ref<engine::Material> grayscaleMat;  // for greyed-out images of the interface

  // StageUI has the layers for texts and gauges that follow the units; BattleUI is the battle screen.
  GameObject StageUI, BattleUI, popupCanvas;
  GameObject SkillRangeUI, BuffTextUI, DamageHealUI, BubbleUI, SkillImageUI, HeroHPUI, HeroHPUICanvas;
  engine::Ref<engine::Canvas> StageUICanvas, BattleUICanvas;

  // Each side has its own part of these layers, with a CanvasGroup, so that it can be hidden as a whole.
  GameObject getEffect2dDamageParent(bool isBlue) const { return GetEffect2dParent(isBlue, Damage); }
  GameObject getEffect2dSkillParent(bool isBlue) const { return GetEffect2dParent(isBlue, Skill); }
  GameObject getHeroHPCanvasParent(bool isBlue) const { return GetEffect2dParent(isBlue, HPGauge); }
  GameObject getSkillRangeParent(bool isBlue) const { return GetEffect2dParent(isBlue, SkillRange); }

  // Hollow colliders around the battlefield. `worldWall` moves with the camera.
  engine::Ref<engine::Collider> worldWall, leagueWall, summonWall, defenceWall;
  engine::Ref<engine::Collider> ActiveWall;
  // Sets the size of an arena's floor and wall, which lie around the origin. Call this before any unit is placed.
  void setArenaSize(engine::Vec2 halfSize) const;
  void SetWallEnable(bool flag) const;
  bool CheckWall(const engine::Ref<engine::Collider>& collider) const { return collider == ActiveWall; }

  // Shown at the end of the battle, hidden until then.
  engine::Ref<::ResultUIManager> ResultUIManager;
  GameObject ResultWin, ResultDefeat;
  GameObject GetResultPopup(bool isWin) const { return isWin ? ResultWin : ResultDefeat; }

  // The cards between two rounds of a defence: SetDefencePopup creates them hidden, StartDefenceBuffSelectUI shows
  // them.
  GameObject defenceBuffSelectUI;
  void SetDefencePopup();
  void StartDefenceBuffSelectUI() const;

  engine::Ref<::DeathDirecting> DeathDirecting;
  // Shows the banner of a hero's death. Does nothing if `attacker` is nullptr.
  void popupDeathDirecing(bool deathHeroIsBlue, const engine::SharedRef<HeroData>& deathHero,
                          const engine::SharedRef<HeroData>& attacker) const;
  GameObject bossAppearUI;
  // Shows the boss's banner until the camera follows the battle again, or the battle is over.
  engine::Sequence PlayBossAppearUI(engine::SharedRef<const StageUnitScript> boss);

  FIELDS(StageUI, BattleUI, popupCanvas, SkillRangeUI, BuffTextUI, DamageHealUI, BubbleUI, SkillImageUI, HeroHPUI,
         HeroHPUICanvas, worldWall, leagueWall, summonWall, defenceWall, grayscaleMat)

  void onCreated() override;
  void onStarted() override;

 private:
  enum SideLayer { Damage, Skill, HPGauge, SkillRange };

  void loadShared();
  void findManagers();
  void SetWall();
  void set2dCanvas();
  GameObject GetEffect2dParent(bool isBlue, SideLayer layer) const;

  std::vector<GameObject> canvas2dChildren;  // by layer, blue before red
};
