// Message boxes: notices, questions, and confirmations of a price.
//
//   PopupMessage::MSG({}, "", Lang::MSG("COMMENT_DELETE_OK"));
//   PopupMessage::QUESTION({}, title, text, "", true, [this] { leave(); });
//   PopupMessage::RESOURCE_GOLD(500, {}, text, "", true, [this] { buy(); })->setLabel(buyText, laterText);
//
// An empty title becomes "Notice". Without a parent, the box is placed on the scene's "PopCanvas". Modal boxes block
// everything behind them. Actions are optional, and run while the box is still fading out. The back key means OK or No.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "core/ui/popup_panel.h"

class PopupMessage : public PopupPanel {
  COMPONENT(PopupMessage, PopupPanel)
  using Box = engine::Ref<PopupMessage>;
  using InputAction = std::function<void(const std::string& typed)>;

  static Box MSG(const GameObject& parent, const std::string& title, const std::string& desc, bool modal = true,
                 Action okAction = {});
  // Shows the box on a canvas of its own, above everything; it survives scene loads.
  static Box MSG_TOP_PARENT(const std::string& title, const std::string& desc, bool modal = true, Action okAction = {});
  // Like MSG; without a parent like MSG_TOP_PARENT.
  static Box MSG_WARNING(const GameObject& parent, const std::string& desc, bool modal = true, Action okAction = {});

  // Asks a question with Yes and No. The second text, if any, starts on a new line.
  static Box QUESTION(const GameObject& parent, const std::string& title, const std::string& desc1,
                      const std::string& desc2, bool modal = true, Action yesAction = {}, Action noAction = {});
  static Box QUESTION_TOP_PARENT(const std::string& title, const std::string& desc1, const std::string& desc2,
                                 bool modal = true, Action yesAction = {}, Action noAction = {});
  // A question with the option "not again today". Once the player has said yes with it, `yesAction` runs without a
  // question until the end of the day (UTC), and the result is nullptr.
  static Box QUESTION_TODAY(const GameObject& parent, const std::string& popupId, const std::string& title,
                            const std::string& desc1, const std::string& desc2, bool modal = true,
                            Action yesAction = {}, Action noAction = {});

  static Box MSG_INPUT(const GameObject& parent, const std::string& title, const std::string& desc,
                       const std::string& prompt, bool modal, InputAction yesAction);

  // Ask whether to spend an amount. "Yes" is disabled if the player has less. These only ask; they don't deduct the
  // price.
  enum ResourceType { gold = 0, chip = 1, ball = 2, ball_super = 3 };
  static Box RESOURCE_GOLD(int amount, const GameObject& parent, const std::string& desc1, const std::string& desc2,
                           bool modal = true, Action yesAction = {}) {
    return askFor(gold, amount, parent, desc1, desc2, modal, std::move(yesAction));
  }
  static Box RESOURCE_CHIP(int amount, const GameObject& parent, const std::string& desc1, const std::string& desc2,
                           bool modal = true, Action yesAction = {}) {
    return askFor(chip, amount, parent, desc1, desc2, modal, std::move(yesAction));
  }
  static Box RESOURCE_BALL(int amount, const GameObject& parent, const std::string& desc1, const std::string& desc2,
                           bool modal = true, Action yesAction = {}) {
    return askFor(ball, amount, parent, desc1, desc2, modal, std::move(yesAction));
  }
  static Box RESOURCE_SUPER_BALL(int amount, const GameObject& parent, const std::string& desc1,
                                 const std::string& desc2, bool modal = true, Action yesAction = {}) {
    return askFor(ball_super, amount, parent, desc1, desc2, modal, std::move(yesAction));
  }
  // The two steps of these functions, for boxes with a template of their own: the first adds a price, the second opens
  // the box.
  void addResource(ResourceType type, int price);
  void makeResouce(const GameObject& parent, const std::string& desc1, const std::string& desc2, bool modal,
                   Action yesAction);

  // Tells the player that gold or chips are missing, with the price; above everything.
  static Box NOT_ENOUGH_GOLD_CHIP(int gold, int chip);
  static void NOT_ENOUGH_GOLD(int gold) { NOT_ENOUGH_GOLD_CHIP(gold, 0); }
  static void NOT_ENOUGH_CHIP(int chip) { NOT_ENOUGH_GOLD_CHIP(0, chip); }

  Box setLabel(const std::string& ok);
  Box setLabel(const std::string& yes, const std::string& no);

  void clickOk();
  void clickYes();
  void clickNo();
  OPERATIONS(clickOk, clickYes, clickNo)

  engine::Ref<engine::Text> Title, Desc;
  engine::Ref<engine::Button> OkButton, YesButton, NoButton;
  engine::Ref<engine::TextInput> InputField;
  engine::Ref<engine::Toggle> TodayWatch;  // "not again today"
  std::vector<GameObject> Resource;        // the price rows, by ResourceType
  std::vector<engine::Ref<engine::Text>> ResourcePrice;
  FIELDS(Title, Desc, OkButton, YesButton, NoButton, InputField, TodayWatch, Resource, ResourcePrice)

 private:
  static Box message(const std::string& title, const std::string& desc);
  static Box askFor(ResourceType type, int amount, const GameObject& parent, const std::string& desc1,
                    const std::string& desc2, bool modal, Action yesAction);
  static bool popupTodayCheck(const std::string& popupId);
  Box tell(const GameObject& parent, bool modal, Action okAction);
  Box ask(const GameObject& parent, bool modal, Action yesAction, Action noAction);

  Action OkFunc, YesFunc, NoFunc;
  InputAction YesInputFunc;
  std::string PopupId;  // key under which "not again today" is stored
};
