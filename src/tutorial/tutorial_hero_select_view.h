// The view in which a new player chooses one of two heroes. The tutorial pauses until the server has stored the choice.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class TutorialScript;

class TutorialHeroSelectView : public engine::Component {
  COMPONENT(TutorialHeroSelectView, engine::Component)

  struct InitData {
    int tutorialId = 0;
    int leftHeroId = 0, rightHeroId = 0;
    std::string leftHeroDesc, rightHeroDesc;
    FIELDS(tutorialId, leftHeroId, rightHeroId, leftHeroDesc, rightHeroDesc)
  };
  static std::string BuildInitData(const TutorialScript& step);
  void initHero(const TutorialScript& step);  // shows the next choice without closing the view

  void clickLeftHero() { choose(left, right); }
  void clickrightHero() { choose(right, left); }
  void clickOk();
  OPERATIONS(clickOk)

  GameObject HeroSelectBackGroup, heroFaceEffect, leftHeroSelectEffect, rightHeroSelectEffect;
  engine::Ref<engine::Image> selectHeroFace;
  std::vector<engine::Ref<engine::Image>> teamFaces;  // the heroes that were chosen before
  engine::Ref<engine::Text> leftHeroRace, rightHeroRace;
  std::vector<engine::Ref<engine::Text>> leftHeroKeyWord, rightHeroKeyWord;
  engine::Ref<engine::Button> OkButton;
  FIELDS(HeroSelectBackGroup, heroFaceEffect, leftHeroSelectEffect, rightHeroSelectEffect, selectHeroFace, teamFaces,
         leftHeroRace, rightHeroRace, leftHeroKeyWord, rightHeroKeyWord, OkButton)

  void onCreated() override;

 private:
  struct Candidate {
    int id = 0;
    engine::Ref<engine::Image> picture;
    engine::SequenceHandle brightening;
  };

  void InitAction(const std::string& data);
  void setHero();
  void setHeroData();
  void showTeam();
  void choose(Candidate& chosen, Candidate& other);
  void showChoice(int hero);
  engine::Sequence send();

  InitData initData;
  GameObject heroImageObject;
  Candidate left, right;
  int selectHeroId = 0;
  bool IsSendLock = false;  // true from the press of OK until the next choice is shown
};
