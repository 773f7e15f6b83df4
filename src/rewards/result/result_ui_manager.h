// The screen on which every battle ends: how it went, what each hero did, what was won, and where to go from here. It
// comes with the battle screen, hidden, and is opened once. Its buttons work from the first moment: nobody has to wait
// for the rewards, which are credited already.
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

  // Opening: after one battle, or after the rounds of a defence.
  void SetBossPrefabName(const std::string& name) { bossPrefabName = name; }
  void ResultOn(const Record& record, int pointCompare);
  void ResultOn(const Records& rounds, bool isWin);
  void takeBackDefeat(bool isWin);  // in a conquest whose party has what this battle was for
  std::vector<engine::SharedRef<HeroData>> GetHeroDataList() const;  // the player's own who fought

  void putOnCard(const GameObject& mark, const HeroData& hero) const;

  Record resultUiData;       // none until it opens, and after a defence
  Records resultUiDataList;  // of a defence; may be empty
  std::string bossPrefabName;

  // Its panels.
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
    BallSuper = 13,
  };
  void OnClickReward(Reward reward);
  void OnClickRewardDetail();  // closes it
  void GoAdvicePanel();
  void GoUnitPanel();

  // What a hero has been given is no longer shown: one thing by hand (0 for the other), or several at once. Of those
  // the player may have had more than were won here.
  void RemoveRewardAfterEquip(int item_id, int mod_id);
  void RemoveRewardAfterEquip(int item_id, const std::vector<int>& mod_ids);

  // The ways on. Each of them ends the countdown to the next battle of a run.
  void Exit();  // to where the battle was started
  void ReturnMain();
  void Retry();
  void OnClickOccupyBattle();  // the whole run again
  void OnClickGoHeroView();
  void OnClickGoBookView();
  void StopAutoRetry();  // the player chooses again what comes next
  // Meanwhile, since the reply would be lost with the scene. The countdown then begins anew.
  void pauseAutoRetry();
  void resumeAutoRetry();
  void goToLobby(View view, const std::string& initData);

  OPERATIONS(OnClickReward, OnClickRewardDetail, GoAdvicePanel, GoUnitPanel, Exit, ReturnMain, Retry,
             OnClickOccupyBattle, OnClickGoHeroView, OnClickGoBookView)

  // The header.
  engine::Ref<engine::Sprite> winSprite, loseSprite, completeSprite;
  engine::Ref<engine::Image> resultImage;
  engine::Ref<engine::Text> resultWord, resultTitle;
  GameObject resultWinEffect, resultDefeatEffect;
  engine::Ref<engine::Text> consolationGold;  // a lost battle's, in a frame of its own
  GameObject progress;                        // of a world stage, when the battle has brought it on
  engine::Ref<engine::Gauge> progressGauge;
  engine::Ref<engine::Text> progressText;

  // The heroes, by slot.
  float UnitsAnimationTime = 0.1f;  // seconds from one to the next
  GameObject unitPanel, BestPrefeb;
  std::vector<GameObject> units, bestContainers;
  std::vector<engine::Ref<engine::Image>> unitImages;
  std::vector<engine::Ref<engine::Text>> StatusTitle, StatusValue;
  engine::Ref<engine::Material> grayscale;

  // The rewards: a slot each. A defence counts its mods by rank instead of showing them.
  GameObject RewardsPanel;
  GameObject RewardSync, RewardGold, RewardBall, RewardBallSuper, RewardSpray, RewardMod, RewardItem;
  GameObject RewardPoint, RewardRank, RewardBoxPoint;
  GameObject RewardModNoraml, RewardModRare, RewardModLegendary, RewardModSuper;
  std::vector<GameObject> RewardItemEffects, RewardModEffects;  // from rare on: a hero could use it at once

  // What takes their place, or lies above them.
  engine::Ref<ResultUIRewardDetail> DetailPanel;
  engine::Ref<ResultUILuluAdvice> LuluAdvice;
  GameObject DefeatPanel, PartyGain, FriendlyWord, toGuideButton, GradePanel, TutorialMask;
  engine::Ref<engine::Animator> GradePanelAnimator, GradeAnimator;
  engine::Ref<engine::Image> Grade, BeforeGrade;

  // The buttons.
  engine::Ref<engine::Button> startButton, exitButton, homeButton, occupyButton, batteryModButton;
  engine::Ref<engine::Image> startButtonIconImage, startButtonFaceImage;
  engine::Ref<engine::Text> autoRetryText;

  FIELDS(winSprite, loseSprite, completeSprite, resultImage, resultWord, resultTitle, resultWinEffect,
         resultDefeatEffect, consolationGold, progress, progressGauge, progressText, UnitsAnimationTime, unitPanel,
         BestPrefeb, units, bestContainers, unitImages, StatusTitle, StatusValue, grayscale, RewardsPanel, RewardSync,
         RewardGold, RewardBall, RewardBallSuper, RewardSpray, RewardMod, RewardItem, RewardPoint, RewardRank,
         RewardBoxPoint, RewardModNoraml, RewardModRare, RewardModLegendary, RewardModSuper, RewardItemEffects,
         RewardModEffects, DetailPanel, LuluAdvice, DefeatPanel, PartyGain, FriendlyWord, toGuideButton, GradePanel,
         TutorialMask, GradePanelAnimator, GradeAnimator, Grade, BeforeGrade, startButton, exitButton, homeButton,
         occupyButton, batteryModButton, startButtonIconImage, startButtonFaceImage, autoRetryText)

  void onCreated() override;
  void onFrame() override;

 private:
  struct Prize;

  // The one record, or the defence's last.
  Record lastRecord() const;
  void open(const ResultUIData& outcome);
  void followTutorial() const;
  void writeHeader(const ResultUIData& outcome);
  void showWayOn(const result_rules::Header& header);
  void followConquest();
  engine::Sequence showProgress();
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

  void goToNextStory();
  void fightAgain(bool isWholeRun);
  void SetOccupyBattleButton();
  engine::Sequence AutoRetry();
  void endCountdown();
  engine::Sequence leave(engine::Wait delay, std::function<void()> way);

  // Each waits for the one before.
  engine::SequenceHandle rewardDirection, gradeupDirection, coAutoRetry;
  bool isAutoRetryPaused = false;
};
