// The five cards between two rounds of the defence. The player takes one, or gives up.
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
  void setHeroFace(const std::string& face, int curHp, int baseHp);  // `face` is empty: no face
  void setLoading();
  void clear();
  bool isAffordable() const;
  void buttonEnabled(bool isOn) const;
  void OnBuff();  // brightens the card, but leaves it grey if the player can't pay for it
  static engine::Sequence fadeIn(engine::Ref<engine::Image> image);
  static engine::Sequence fadeOut(engine::Ref<engine::Image> image);

  GameObject Select;  // frame of the selected card
  GameObject Lock;    // beside a price that the player can't pay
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
  void monsterLoadingComplete();  // shows the cards
  void disable();                 // hides the cards with an animation
  void deactive();                // hides the cards at once

  void ClickCard(int index);
  void ClickNext();
  void OnClickAbort();
  void StartSelectRandomCard();
  void StopSelectRandomCard() { coSelectRandomCard.stop(); }
  OPERATIONS(ClickCard, ClickNext, OnClickAbort, StartSelectRandomCard, StopSelectRandomCard)

  std::vector<engine::Ref<DefenceBuffCard>> BuffList;  // by sort; the last one stands for no card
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
