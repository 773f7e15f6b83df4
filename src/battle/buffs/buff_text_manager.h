// Texts that float over a unit when a buff begins or is resisted. A unit shows one text at a time; the others wait, and
// are dropped if they wait too long. Texts that follow their unit vanish with it. They move up or down to keep clear of
// older texts, and a text that a neighbour has just shown is hidden.
#pragma once

#include <string>
#include <vector>

#include "battle/fx/label_spot.h"
#include "core/base/game_object.h"
#include "data/tables/unit.h"
#include "engine/ui/theme.h"

class BuffTextManager : public engine::Component {
  COMPONENT(BuffTextManager, engine::Component)

  enum class TEXT_TYPE { BUFF = 0, DEBUFF = 1, RESISTANCE = 2 };
  static constexpr float TEXT_DELAY = 0.4f;
  float delay = TEXT_DELAY;  // seconds between two texts of a unit

  // Shows a text that follows the unit. A text that still waits is dropped when the unit dies or, with isNeedCheckKind,
  // loses that kind of buff.
  void CheckBuffText(const GameObject& target, TEXT_TYPE type, const std::string& text, bool isBigSize,
                     bool isNeedCheckKind, Unit::BUFF_KIND kind);
  // Shows a text at once. It stays where the target is now.
  void CheckBuffText(const GameObject& target, bool isPositive, const std::string& text, bool isBigSize);

  void onFrame() override;     // shows waiting texts
  void onFrameEnd() override;  // moves the visible ones

  FIELDS(buffColor, debuffColor, resistColor, delay)

 private:
  struct Waiting {
    GameObject unit;
    TEXT_TYPE type;
    std::string text;
    bool isBigSize;
    bool isNeedCheckKind;
    Unit::BUFF_KIND kind;
    float age = 0;
    bool isStillRelevant() const;
  };
  struct Shown : LabelSpot {
    GameObject object;
    bool follows;
    GameObject unit;
    GameObject anchor;
    engine::Ref<engine::Text> words;
    float age = 0;
    bool isOver() const;
    bool isSeen() const;
  };

  bool isTurnTaken(const GameObject& unit) const;
  void show(const GameObject& unit, TEXT_TYPE type, const std::string& text, bool isBigSize, bool follows);
  GameObject GetBuffText() const;
  engine::Color GetColor(TEXT_TYPE type) const;
  bool isEcho(const Shown& text) const;

  engine::ThemeColor buffColor{engine::Color::rgb(0x31D4FF)};
  engine::ThemeColor debuffColor{engine::Color::rgb(0xFF0000)};
  engine::ThemeColor resistColor{engine::Color::rgb(0x00FFFF)};
  std::vector<Waiting> waiting;
  std::vector<Shown> shown;  // the oldest first
};
