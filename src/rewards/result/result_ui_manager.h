// The screen on which every battle ends: how it went, what each hero did, what was won, and where to go from here. It
// comes with the battle screen, hidden, and is opened once. Its buttons work at once: the rewards are credited already,
// so the player needn't wait for their animation.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/ui/view.h"

class HeroData;
class ResultUIData;
class ResultUILuluAdvice;
class ResultUIRewardDetail;
namespace result_rules {
struct Header;
}

class ResultUIManager : public engine::Component {
  COMPONENT(ResultUIManager, engine::Component)
  using Record = engine::SharedRef<ResultUIData>;
  using Records = std::vector<Record>;

  // ResultOn opens the screen: after one battle, or after the rounds of a defence.
  void SetBossPrefabName(const std::string& name) { bossPrefabName = name; }
  void ResultOn(const Record& record, int pointCompare);
  void ResultOn(const Records& rounds, bool isWin);
  std::vector<engine::SharedRef<HeroData>> GetHeroDataList() const;  // the player's own heroes in this battle

  void putOnCard(const GameObject& mark, const HeroData& hero) const;

  Record resultUiData;       // nullptr until the screen opens, and after a defence
  Records resultUiDataList;  // rounds of a defence; may be empty
  std::string bossPrefabName;

  // ---- Panels
  enum class Reward {
    Sync = 0,
    Gold = 1,
    Ball = 2,
    Spray = 3,
    Item = 4,
    Mod = 5,
    Point = 6,
    BoxPoint = 7,
    Rank = 8,
    ModNormal = 9,
    ModRare = 10,
    ModLegendary = 11,
    ModSuper = 12,
  };
  void OnClickReward(Reward reward);
  void OnClickRewardDetail();  // closes the panel that explains a reward
  void GoAdvicePanel();
  void GoUnitPanel();
  void markAdvice(bool isOpen) const;  // shows the button to the advice as chosen, or as one that can be pressed

  // Hide rewards that a hero has been equipped with: one thing chosen by hand (the other id is 0), or several at once.
  // In the second case, rewards of which the inventory still has a copy stay visible.
  void RemoveRewardAfterEquip(int item_id, int mod_id);
  void RemoveRewardAfterEquip(int item_id, const std::vector<int>& mod_ids);

  // Ways to leave the screen. Each ends the countdown to the next battle of a run.
  void Exit();  // to the screen where the battle was started
  void ReturnMain();
  void Retry();
  void OnClickOccupyBattle();  // repeats the whole run of battles
  void OnClickGoHeroView();
  void OnClickGoBookView();
  void StopAutoRetry();  // ends the countdown, so that the player chooses what comes next
  // Pause the countdown while a request is pending, as its reply would be lost with the scene. Afterwards the countdown
  // starts again from the beginning.
  void pauseAutoRetry();
  void resumeAutoRetry();
  void goToLobby(View view, const std::string& initData);

  OPERATIONS(OnClickReward, OnClickRewardDetail, GoAdvicePanel, GoUnitPanel, Exit, ReturnMain, Retry,
             OnClickOccupyBattle, OnClickGoHeroView, OnClickGoBookView)

  // Header of the screen.
  engine::Ref<engine::Sprite> winSprite, loseSprite, completeSprite;
  engine::Ref<engine::Image> resultImage;
  engine::Ref<engine::Text> resultWord, resultTitle;
  GameObject resultWinEffect, resultDefeatEffect;

  // The heroes, by slot.
  float UnitsAnimationTime = 0.1f;  // seconds between two heroes
  GameObject unitPanel, BestPrefeb;
  std::vector<GameObject> units, bestContainers;
  std::vector<engine::Ref<engine::Image>> unitImages;
  std::vector<engine::Ref<engine::Text>> StatusTitle, StatusValue;
  engine::Ref<engine::Material> grayscale;

  // The rewards: a slot each. A defence counts its mods by rank instead of showing them.
  GameObject RewardsPanel;
  GameObject RewardSync, RewardGold, RewardBall, RewardSpray, RewardMod, RewardItem;
  GameObject RewardPoint, RewardRank, RewardBoxPoint;
  GameObject RewardModNoraml, RewardModRare, RewardModLegendary, RewardModSuper;
  std::vector<GameObject> RewardItemEffects, RewardModEffects;  // marks for upgrades, by rank from rare on

  // Panels that take the place of the heroes and rewards, or lie above them.
  engine::Ref<ResultUIRewardDetail> DetailPanel;
  engine::Ref<ResultUILuluAdvice> LuluAdvice;
  GameObject DefeatPanel, PartyGain, toGuideButton, GradePanel, TutorialMask;
  engine::Ref<engine::Animator> GradePanelAnimator, GradeAnimator;
  engine::Ref<engine::Image> Grade, BeforeGrade;

  engine::Ref<engine::Button> startButton, exitButton, homeButton, occupyButton, batteryModButton;
  engine::Ref<engine::Image> startButtonIconImage, startButtonFaceImage;
  engine::Ref<engine::Text> autoRetryText;

  FIELDS(winSprite, loseSprite, completeSprite, resultImage, resultWord, resultTitle, resultWinEffect,
         resultDefeatEffect, UnitsAnimationTime, unitPanel, BestPrefeb, units, bestContainers, unitImages, StatusTitle,
         StatusValue, grayscale, RewardsPanel, RewardSync, RewardGold, RewardBall, RewardSpray, RewardMod, RewardItem,
         RewardPoint, RewardRank, RewardBoxPoint, RewardModNoraml, RewardModRare, RewardModLegendary, RewardModSuper,
         RewardItemEffects, RewardModEffects, DetailPanel, LuluAdvice, DefeatPanel, PartyGain, toGuideButton,
         GradePanel, TutorialMask, GradePanelAnimator, GradeAnimator, Grade, BeforeGrade, startButton, exitButton,
         homeButton, occupyButton, batteryModButton, startButtonIconImage, startButtonFaceImage, autoRetryText)

  void onCreated() override;
  void onFrame() override;

 private:
  struct Prize;

  // Returns resultUiData, or else the last round of a defence.
  Record lastRecord() const;
  void open(const ResultUIData& outcome);
  void followTutorial() const;
  void writeHeader(const ResultUIData& outcome);
  void showWayOn(const result_rules::Header& header);
  void followConquest();
  void takeBackDefeat(bool isWin);
  void SetUI();
  engine::Sequence revealHeroes();
  void offerDefenceAdvice() const;

  std::vector<Prize> prizesOf(const ResultUIData& record);
  std::vector<Prize> prizesOf(const Records& rounds);
  std::vector<Prize> earnings(const ResultUIData& record) const;
  void revealRewards();
  engine::Sequence activeRewardEvent(std::vector<Prize> prizes);
  engine::Sequence gradeUpDirection(Record record);
  engine::Sequence showGrade(std::string before, std::string grade);
  std::vector<GameObject> modCountSlots() const;  // by rank
  void SetRewardModDefenceAfterEquip();

  void fightAgain(bool isWholeRun);
  void SetOccupyBattleButton();
  engine::Sequence AutoRetry();
  void endCountdown();
  engine::Sequence leave(engine::Wait delay, std::function<void()> way);

  // gradeupDirection waits for rewardDirection, and coAutoRetry, the countdown, for gradeupDirection. Only the league
  // and friendly battles have a gradeupDirection.
  engine::SequenceHandle rewardDirection, gradeupDirection, coAutoRetry;
  bool isAutoRetryPaused = false;
};
