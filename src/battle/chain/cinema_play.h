// Plays the cut-scene of a chain attack from a timeline, on a set at the world's origin that only its own camera sees.
// The battle all but stands still meanwhile: the clock here counts real time, and all that it starts runs as much
// faster as the battle is slower.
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

// What the target has kept of that attacker's hits. 0 for none.
int chainDamage(const GameObject& attacker, const GameObject& target);
// Of one on the set; outside a battle that is a figure with nothing but its name. None for none.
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
  // It starts in the first frame that lies between its two times, if there is one.
  struct PlayData {
    PlayType playType = PlayType::Actor_Ani;
    int actorIndex = 0;  // 0 the target, 1 to 3 the attackers; a camera also knows 4, all attackers, and 5, everybody
    float startTime = 0, endTime = 0;
    std::string actorAni;
    bool actorAniLoop = false;
    float actorMoveX = 0, actorMoveZ = 0;
    std::string cameraAni, effect;  // paths
    FIELDS(playType, actorIndex, startTime, endTime, actorAni, actorAniLoop, actorMoveX, actorMoveZ, cameraAni, effect)

    bool isPlaying = false;
  };
  static constexpr float ACTOR_CHAIN_ANI_TIME = 3.5f;  // an attacker's stretch, which is left out when it is missing

  std::vector<PlayData> PlayDataList;
  GameObject cinemaCameraObject;                                   // with the set and the filters
  GameObject CameraAni;                                            // clips move it, with the camera below
  std::vector<engine::Ref<engine::Template>> effList;              // for the target of a chain attack without cut-scene
  GameObject chainAttackEffectCamera;                              // holds "MainChain" and "SubChain"
  GameObject mainChainEffect, mainChainEffect1, mainChainEffect2;  // as they close, hold and break
  FIELDS(PlayDataList, cinemaCameraObject, CameraAni, effList, chainAttackEffectCamera, mainChainEffect,
         mainChainEffect1, mainChainEffect2)

  void InitDefaultPosition();  // once, before all else

  // The later attackers may be none. Their parents, places and agents are the caller's to restore.
  void Play(const std::array<GameObject, 3>& attackers, const GameObject& target);
  bool IsEnd() const { return time > endTime; }
  void StopPlay();
  // Outside a battle, with the figures that stand on the set: the first child of each place.
  void PlayForTool();
  OPERATIONS(PlayForTool)
  GameObject GetActor(int index) const { return roleOf(index).actor; }

  // The chains alone: they close in the slow motion, and break at the battle's usual pace.
  engine::Sequence ChainDirectionStartSkip();
  engine::Sequence ChainDirectionEndSkip();

  enum AnimationType { ActorAnimation = 0, ActorEffect = 1, ChainDirection = 2, Camera = 3, SkillMessage = 4 };
  // A clip, an animator or particles, by the way in which its speed is set; that must be safe once the thing is gone.
  void AddAnimationData(AnimationType type, std::function<void(float speed)> setSpeed, float speed);
  void SetAnimationDataSpeed(AnimationType type, float speed);

  void OnCinemaCameraFilter() const;
  void OffCinemaCameraFilter() const;
  // Where on the interface a point of the world shows, through whichever camera films.
  engine::Vec3 GetUICameraPos(engine::Vec3 world) const;

  void onFrame() override;

 private:
  struct Role {
    GameObject anchor, actor;
    engine::Vec3 home{0};     // of the anchor when three attack
    engine::Vec3 moveVec{0};  // how far the actor walks from it
    engine::Vec3 stand{0};    // where the actor is now, within the anchor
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
  std::vector<std::pair<GameObject, int>> effects;  // each with its use in the pool
  std::vector<std::pair<AnimationType, std::function<void(float)>>> AnimationDataList;
  bool isPlay = false, isResultShown = false;
  float time = 0, endTime = 0;
  float timeScale = 1;  // of the game behind it
};
