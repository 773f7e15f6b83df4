// Popup that reveals the cards of a reward, which is credited already. There is only one: opening it again deals new
// cards into it.
//
//   PopupReward::OPEN({}, PopupReward::OpenType::leagueBox, false, "3", cards, whenClosed, openNextBox);
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "core/base/game_object.h"
#include "data/records/record_types.h"

class RewardPicture;

// One card of the popup.
class PopupRewardItem : public engine::Component {
  COMPONENT(PopupRewardItem, engine::Component)

  struct Reward {
    bool isSpecial = false;  // its card is golden
    RecordTypes::Kind type = RecordTypes::Kind::Gold;
    int value = 0;  // the amount, or the id
  };
  static Reward GET_REWARD(RecordTypes::Kind type, int value);

  void SetData(const Reward& entry);
  // Like SetData, but the rarest things stay hidden behind a question mark until StartSecretEffect.
  void SetSecret(const Reward& entry);
  engine::Sequence StartSecretEffect();

  GameObject SecretText, SecretEffect;
  engine::Ref<engine::Image> Back;
  engine::Ref<RewardPicture> Item;
  engine::Ref<engine::Text> Value;
  FIELDS(SecretText, SecretEffect, Back, Item, Value)

 private:
  Reward reward;
  bool isSpecialDirection = false;
};

// Plays the sound and the particles of each card. The clip of the cards calls playParticle as each one turns.
class PopupRewardEvent : public engine::Component {
  COMPONENT(PopupRewardEvent, engine::Component)

  void setCri(const std::vector<PopupRewardItem::Reward>& entries) { rewardItems = entries; }
  void playParticle(int index);
  OPERATIONS(playParticle)

  std::vector<GameObject> particleObjects;  // by card
  FIELDS(particleObjects)

 private:
  std::vector<PopupRewardItem::Reward> rewardItems;
};

class PopupReward : public engine::Component {
  COMPONENT(PopupReward, engine::Component)
  using ResourceType = RecordTypes::Kind;
  using Rewards = std::vector<PopupRewardItem::Reward>;
  using Action = std::function<void()>;

  enum class OpenType {
    ball = 0,
    ball_super = 1,
    leagueBox = 2,
    clan_attendance = 3,
    clan_mission = 4,
    exploration = 5,
    fellowship = 6,
    world_event_ball = 7,
    AprilFool = 8,
  };
  enum class OpenState { None = 0, NormalOpen = 1, AutoOpen = 2 };

  // Shows one card or three. `ballText` says how many more balls can be opened, or how far an automatic run is
  // ("3/10"); empty: neither. `resultAction` runs when the player closes the popup. With a `reOpenAction` the player
  // may open another ball instead: the action asks the server, and ends in OPEN or ClosePopup. With any other number of
  // cards the popup closes, `resultAction` runs at once, and nullptr is returned.
  static engine::Ref<PopupReward> OPEN(const GameObject& parent, OpenType openType, bool isAuto,
                                       const std::string& ballText, const Rewards& itemList, Action resultAction,
                                       Action reOpenAction = {});
  static engine::Ref<PopupReward> OPEN(const GameObject& parent, OpenType openType, bool isAuto,
                                       const std::string& ballText, ResourceType type, int value, Action resultAction,
                                       Action reOpenAction = {});
  // Returns a card for each value above 0, in random order.
  static Rewards cards(const std::vector<std::pair<ResourceType, std::vector<int>>>& contents);
  static void ClosePopup();  // closes at once, without running an action

  static bool isSpecialCheck(ResourceType type, int value);           // whether the card is golden
  static bool isSpecialDirectionCheck(ResourceType type, int value);  // whether the card is revealed slowly

  OpenState openState = OpenState::None;
  bool getIsDone() const { return isDone; }
  void AutoStop();

  void OnClickReOpen();
  // The button Leave and the back key: stops automatic opening; closes the popup once all cards are revealed.
  void OnClick();
  void enabledBackButton();
  void remove();  // called when the popup has faded out
  OPERATIONS(OnClickReOpen, OnClick, enabledBackButton, remove)

  GameObject RewardItem, RewardItem3;  // the groups of one card and of three
  engine::Ref<engine::Button> ReOpen, Leave;
  GameObject ReOpenEffect;
  engine::Ref<engine::Image> openTypeImage;
  engine::Ref<engine::Text> remainCountText;
  engine::Ref<engine::Animator> reopenAnimator;
  FIELDS(RewardItem, RewardItem3, ReOpen, Leave, ReOpenEffect, openTypeImage, remainCountText, reopenAnimator)

 private:
  void deal(const Rewards& entries);
  void setReopen(OpenType openType, const std::string& ballText);
  void showButtons();
  engine::Sequence waitAimationEnd();
  void close();
  void closeForReOpening();
  void allowLeaving();  // lets the player leave, as the next cards are late

  static inline engine::Ref<PopupReward> popupPanel;
  std::vector<engine::Ref<PopupRewardItem>> rewardItem;
  engine::Ref<engine::Animator> itemGroupAnimator;
  Action resultFunc, reOpenFunc;
  engine::SequenceHandle revealing;
  bool backButtonEnabled = false;  // true once all cards are revealed, until ReOpen is pressed
  bool isAnswerLate = false;
  bool isDone = false;
};
