// The five cards between two rounds of the defence, of which the player takes one, or gives up.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/tables/defence_buff_script.h"

class HPBar;

class DefenceBuffCard : public engine::Component {
  COMPONENT(DefenceBuffCard, engine::Component)

  TableRow<DefenceBuffScript> buff;

  void setBuff(TableRow<DefenceBuffScript> card);
  void setNoneBuff();
  void setHeroFace(const std::string& face, int curHp, int baseHp);  // none with an empty key
  void setLoading();
  void clear();
  bool isAffordable() const;
  void buttonEnabled(bool isOn) const;
  void OnBuff();  // it brightens
  static engine::Sequence fadeIn(engine::Ref<engine::Image> image);
  static engine::Sequence fadeOut(engine::Ref<engine::Image> image);

  GameObject Select;  // the frame of the one that is taken
  GameObject Lock;    // beside a price that can't be paid
  engine::Ref<engine::Button> Take;
  engine::Ref<engine::Text> SelectTitle, SelectPoint, SelectDesc;
  engine::Ref<engine::Image> SelectHeroFace, backGroundHexagon, backGroundBuff;
  FIELDS(Select, Lock, Take, SelectTitle, SelectPoint, SelectDesc, SelectHeroFace, backGroundHexagon,
         (backGroundBuff, "BuffImage"))

 private:
  void write(const std::string& title, const std::string& point, const std::string& desc) const;

  engine::Ref<HPBar> hpBar;
};

class DefenceBuffCardSelect : public engine::Component {
  COMPONENT(DefenceBuffCardSelect, engine::Component)

  bool isShow = false;

  TableRow<DefenceBuffScript> cardAt(int index) const { return BuffList.at(std::size_t(index))->buff; }
  void monsterLoadingComplete();  // the cards come
  void disable();                 // they go
  void deactive();                // at once

  void ClickCard(int index);
  void ClickNext();
  void OnClickAbort();
  void StartSelectRandomCard();
  void StopSelectRandomCard() { coSelectRandomCard.stop(); }
  OPERATIONS(ClickCard, ClickNext, OnClickAbort, StartSelectRandomCard, StopSelectRandomCard)

  std::vector<engine::Ref<DefenceBuffCard>> BuffList;  // by their sort; the last stands for none
  engine::Ref<engine::CanvasGroup> Loading;
  engine::Ref<engine::Animator> animator;
  engine::Ref<engine::Text> Title;
  GameObject AbortButton;
  FIELDS(BuffList, Loading, animator, Title, AbortButton)

  void onCreated() override;
  void onEnabled() override;

 private:
  void init();
  void selectBuffTargetHeroFace(int index, const GameObject& hero) const;
  void SelectCard(int index) const;
  engine::Sequence SelectRandomCard() const;
  engine::Sequence fadeoutLoadingText() const;

  engine::SequenceHandle coSelectRandomCard;
};
