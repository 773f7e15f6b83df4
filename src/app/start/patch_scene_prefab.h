// An open book that entertains the player during the download. It offers newcomers a quiz about which hero is like
// them, and shows tips to other players.
#pragma once

#include <map>
#include <vector>

#include "app/start/patch_hero_script.h"
#include "core/base/game_object.h"
#include "core/tables/tooltip_script.h"

class PatchScenePrefab : public engine::Component {
  COMPONENT(PatchScenePrefab, engine::Component)

  enum MODE {
    QASTART = 0,  // offers the quiz
    QA = 1,
    HOME = 2,  // the quiz's result
    TOOLTIP = 3,
    QAINIT = 4,  // offers the quiz again
  };

  void Open();  // called once; loads the contents

  bool IsStart = false;  // true once the download has begun: tips then change automatically

  // The four pages, of which one is shown.
  GameObject startView, quizView, homeView, tipView;
  GameObject homeButton;
  engine::Ref<engine::Text> greeting;
  engine::Ref<engine::Text> question, leftAnswer, rightAnswer;
  // The quiz's two heroes: more votes make a picture sharper and a bar higher.
  engine::Ref<engine::Image> leftHero, rightHero;
  GameObject leftVotes, rightVotes;
  engine::Ref<engine::Image> resultHero;
  std::vector<engine::Ref<engine::Text>> keywords;
  engine::Ref<engine::Text> result;
  engine::Ref<engine::Image> tipImage;
  engine::Ref<engine::Text> tip;
  std::vector<engine::Ref<engine::Sprite>> HeroList;
  FIELDS(startView, quizView, homeView, tipView, homeButton, greeting, question, leftAnswer, rightAnswer, leftHero,
         rightHero, leftVotes, rightVotes, resultHero, keywords, result, tipImage, tip, HeroList)

  void PlayMode(int mode);
  void ClickLeftAnswerButton();
  void ClickRightAnswerButton();
  void prev();
  void next();
  OPERATIONS(PlayMode, ClickLeftAnswerButton, ClickRightAnswerButton, prev, next)

  void onFrame() override;
  void onDestroyed() override;

 private:
  bool isClickAble();
  void show(MODE mode);
  void startQuiz();
  void nextQuestion();
  void answer(int PatchHeroQAScript::* hero);
  void vote(int hero);
  void showVotes(int hero);
  void showResult();
  void showTip(int index);
  void turnTip(int by);

  double lastClickTime = -1;
  std::vector<int> QATypeList;  // quizzes that are still to come
  int quiz = 0;                 // the current or last quiz; 0 before the first
  std::vector<TableRow<PatchHeroQAScript>> PatchHeroQAScriptList;
  int PatchHeroQAScriptListIndex = 0;
  std::map<int, int> HeroCount;  // votes by hero
  engine::Ref<engine::Sprite> leftBlocks, rightBlocks;

  std::vector<TableRow<TooltipScript>> tips;
  int imageIndex = 0;
  float NextTime = 0;  // seconds for which the current tip has been shown
};
