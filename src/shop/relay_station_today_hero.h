// The shop's card for today's hero: the hero and its skins stand in a row that slides.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class RelayStationTodayHero : public engine::Component {
  COMPONENT(RelayStationTodayHero, engine::Component)
  static constexpr float SPEED = 4;  // slides per second

  // The hero itself, or one of its skins.
  struct Entry {
    std::string name, face;
    int price = 0;  // in super balls
    bool isOwn = false;
  };

  static inline engine::Event<> OnClickTodayHeroAction;

  int TodayHeroId = 0;                   // 0: there is no offer
  std::vector<int> TodayHeroSkinIdList;  // index: entry; the first is 0 and stands for the hero
  std::size_t TodayHeroIndex = 0;        // index of the entry in the middle
  Entry entry(std::size_t index) const;

  void UpdateData();
  void OnClickTodayHeroPrev();
  void OnClickTodayHeroNext();
  void OnClickTodayHero();
  OPERATIONS(OnClickTodayHeroPrev, OnClickTodayHeroNext, OnClickTodayHero)

  std::vector<engine::Ref<engine::Image>> TodayHeroImage;  // five slots, from the left
  engine::Ref<engine::Text> TodayCountdown, TodayHeroPrice, TodayHeroOwn, TodayHeroName;
  GameObject TodayHeroPrev, TodayHeroNext;
  FIELDS(TodayHeroImage, TodayCountdown, TodayHeroPrice, TodayHeroOwn, TodayHeroName, TodayHeroPrev, TodayHeroNext)

  void onPointerDown(const engine::PointerEvent& event) override;
  void onPointerUp(const engine::PointerEvent& event) override;

 private:
  engine::Sequence slide(int step);
  void place(std::size_t slot, std::size_t toward, float share);
  void showRow();
  void showTexts();

  engine::SequenceHandle coMove;
  engine::Vec2 startPosition{0};
};
