// Plays the cut-scene of a chain attack from a timeline, on a set at the world's origin that only its own camera sees.
// Meanwhile the battle runs in slow motion. The timeline counts real time, so all that it starts is speeded up to make
// up for the slow motion.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "engine/base/math.h"

class StageUnitScript;
namespace engine {
class CardPicture;
}

// Returns the damage that the target has stored from this attacker's hits.
int chainDamage(const GameObject& attacker, const GameObject& target);
// Returns the table row of an actor on the set. Outside a battle, an actor is a figure, and is found by its name. Empty
// for nullptr.
TableRow<StageUnitScript> unitOfActor(const GameObject& actor);

class CinemaPlay : public engine::Component {
  COMPONENT(CinemaPlay, engine::Component)

  enum class PlayType {
    Actor_Ani = 0,
    Actor_Move = 1,
    Camera_Ani = 2,
    Chain_play = 3,
    Chain_Direction_Start = 4,
    Chain_Direction_End = 5,
    Actor_Effect = 6,
    Space_Effect = 7,
    Result_UI = 8,
  };
  // An entry of the timeline. It starts in the first frame between its two times, and is skipped if there is none.
  struct PlayData {
    PlayType playType = PlayType::Actor_Ani;
    int actorIndex = 0;  // 0: the target, 1 to 3: the attackers; for a camera also 4: all attackers, 5: all actors
    float startTime = 0, endTime = 0;
    std::string actorAni;
    bool actorAniLoop = false;
    float actorMoveX = 0, actorMoveZ = 0;
    std::string cameraAni, effect;  // paths
    FIELDS(playType, actorIndex, startTime, endTime, actorAni, actorAniLoop, actorMoveX, actorMoveZ, cameraAni, effect)

    bool isPlaying = false;
  };
  // Seconds of the timeline for each attacker; skipped if the attacker is missing.
  static constexpr float ACTOR_CHAIN_ANI_TIME = 3.5f;

  std::vector<PlayData> PlayDataList;
  GameObject cinemaCameraObject;                       // holds the camera, the set and the filters
  GameObject CameraAni;                                // moved by clips; the camera is below it
  std::vector<engine::Ref<engine::Template>> effList;  // shown on the target of a chain attack without a cut-scene
  GameObject chainAttackEffectCamera;                  // holds "MainChain" and "SubChain"
  // Effects of the chains while they close, hold and break.
  GameObject mainChainEffect, mainChainEffect1, mainChainEffect2;
  FIELDS(PlayDataList, cinemaCameraObject, CameraAni, effList, chainAttackEffectCamera, mainChainEffect,
         mainChainEffect1, mainChainEffect2)

  void InitDefaultPosition();  // call this once, before all else

  // The second and third attacker may be nullptr. The caller must restore the parents, places and agents of all units.
  void Play(const std::array<GameObject, 3>& attackers, const GameObject& target);
  bool IsEnd() const { return time > endTime; }
  void StopPlay();
  // Plays outside a battle, with the figures that stand on the set: the first child of each place.
  void PlayForTool();
  OPERATIONS(PlayForTool)
  GameObject GetActor(int index) const { return roleOf(index).actor; }

  // Show only the chains: they close in the slow motion, and break at the battle's usual speed.
  engine::Sequence ChainDirectionStartSkip();
  engine::Sequence ChainDirectionEndSkip();

  enum AnimationType { ActorAnimation = 0, ActorEffect = 1, ChainDirection = 2, Camera = 3, SkillMessage = 4 };
  // Registers a clip, an animator or particles by the function that sets the speed. This function must be safe to call
  // once the thing is gone.
  void AddAnimationData(AnimationType type, std::function<void(float speed)> setSpeed, float speed);
  void SetAnimationDataSpeed(AnimationType type, float speed);

  void OnCinemaCameraFilter() const;
  void OffCinemaCameraFilter() const;
  // Returns where a point of the world appears on the interface, seen by the current camera: the cut-scene's or the
  // battle's.
  engine::Vec3 GetUICameraPos(engine::Vec3 world) const;

  void onFrame() override;

 private:
  struct Role {
    GameObject anchor, actor;
    engine::Vec3 home{0};     // the anchor's place when three attack
    engine::Vec3 moveVec{0};  // how far the actor walks from `home`
    engine::Vec3 stand{0};    // the actor's current position, relative to the anchor
  };
  const Role& roleOf(int index) const { return roles[index >= 0 && index < 3 ? std::size_t(index) : 3]; }
  Role& roleOf(int index) { return const_cast<Role&>(std::as_const(*this).roleOf(index)); }

  void drawPictures(const GameObject& part);
  void begin();
  void EquipItemForTool() const;
  void GetActorsSetting();
  void doUpdate();
  void startEntry(const PlayData& entry);
  void PlayActorAnimation(const GameObject& actor, const std::string& clip, bool loops, float speed = 1);
  void PlayDataStartActor_Move(const PlayData& entry);
  engine::Vec3 walkOf(int index) const;
  void PlayCameraAnimation(int actorIndex, const engine::Ref<engine::Clip>& clip);
  void SetChainLayer(int actorIndex) const;
  void PlayDataStartChain_play(const PlayData& entry);
  void PlayDataStartActor_Effect(const PlayData& entry);
  void PlayDataStartSpace_Effect(const PlayData& entry);
  void PlayDataStartResult_UI();

  engine::Sequence ChainDirectionStart();
  engine::Sequence ChainDirectionEnd();
  engine::Sequence closeChains(bool hasEffects);
  engine::Sequence breakChains(float speed);
  void hideChains() const;

  std::array<Role, 4> roles;  // the target, then the attackers
  GameObject mainChain, subChain;
  std::vector<std::shared_ptr<const engine::CardPicture>> pictures;
  std::vector<std::pair<GameObject, int>> effects;  // each with its ObjectPool::useOf
  std::vector<std::pair<AnimationType, std::function<void(float)>>> AnimationDataList;
  bool isPlay = false, isResultShown = false;
  float time = 0, endTime = 0;
  float timeScale = 1;  // of the battle, during the cut-scene
};
