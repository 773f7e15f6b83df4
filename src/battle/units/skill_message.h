// Decides when a unit may use one of its two active skills, lets its friends join in, and shows the skill's name.
// `isFix`: the fixed skill, otherwise the selected one.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "battle/fx/label_spot.h"
#include "battle/units/units.h"
#include "core/base/game_object.h"

class StageAIHandler;
class StageAnimationHandler;
class StageUnitScript;

class SkillMessage : public engine::Component {
  COMPONENT(SkillMessage, engine::Component)

  // Checks the fixed skill first. Sets `isFix` to the skill that may be used.
  static bool isSkillPlayOK(StageAIHandler& ai, StageAnimationHandler& ani, bool& isFix);
  static bool checkSkillPlayOK(StageAIHandler& ai, StageAnimationHandler& ani, bool isFix);
  static bool checkCommonCondition(StageAIHandler& ai, StageAnimationHandler& ani, const Units& targets);
  static bool checkSkillUsable();                       // whether the battle allows skills now
  static bool checkSkillCondition(StageAIHandler& ai);  // whether the unit isn't silenced
  static bool isJoinSkillOK(const GameObject& unit, const Units& targets);
  static bool isChangeHeroSkillOK(const GameObject& unit, bool isFix);
  static void addJoinSkillToTeam(const GameObject& caster, bool isFix);

  void makeMsg(const GameObject& unit, const std::string& skillName);  // shows a banner over the unit
  void makeMsgForChainSkill(const StageUnitScript& script, const std::string& skillName) const;

  void onFrameEnd() override;

 private:
  // A place that banners keep clear of.
  struct TakenSpot : LabelSpot {
    static bool isSeen() { return true; }
  };
  // A visible banner. If it would cover a speech bubble or an older banner, it is placed above that one.
  struct SkillMsg : LabelSpot {
    GameObject unit;
    GameObject msg;
    float remainTime = 0;

    void SetPosition(const std::vector<TakenSpot>& taken, float elapsed);
    void stand() const;
    float SetTime(float elapsed) { return remainTime -= elapsed; }
  };

  // Returns the places of the speech bubbles and of those banners that haven't faded yet.
  static std::vector<TakenSpot> takenSpots(std::span<const SkillMsg> banners);
  void addSkillMsg(const GameObject& unit, const GameObject& banner);
  void SetSkillMsgPosition(float elapsed);
  void RemoveSkillMsg(std::size_t index);

  std::vector<SkillMsg> skillMsgs;
};
