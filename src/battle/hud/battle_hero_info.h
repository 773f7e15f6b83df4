// Panel that opens when a hero's slot is touched: shows which enemies the hero attacks, and a line for each kind of
// buff on the hero. The lines are updated while the panel is open.
#pragma once

#include <memory>
#include <vector>

#include "core/base/game_object.h"
#include "engine/ui/theme.h"

class HeroData;
class IBuff;
class MemoryPool;

class BattleHeroInfo : public engine::Component {
  COMPONENT(BattleHeroInfo, engine::Component)
  using Buff = std::shared_ptr<IBuff>;

  bool isActive = false;  // whether the panel is open; the lines stay when it closes

  void ShowHeroInfo(const HeroData& hero, const std::vector<Buff>& buffs);
  void HideHeroInfo() { isActive = false; }
  // AddBuff and RemoveBuff do nothing while the panel is closed.
  void AddBuff(const Buff& buff);
  void RemoveBuff(const Buff& buff);
  void RefreshBuff();  // updates the remaining times

  engine::Ref<engine::Text> NameText, PatternNameText, PatternDescText;
  engine::Ref<engine::ScrollView> BuffScrollView;
  GameObject BuffContents, DebuffContents, TextPrototype;
  engine::ThemeColor BuffColor{{0.45f, 0.61f, 0.93f, 1}}, DebuffColor{{0.95f, 0.59f, 0.59f, 1}};
  FIELDS(NameText, PatternNameText, PatternDescText, BuffScrollView, BuffContents, DebuffContents, TextPrototype,
         BuffColor, DebuffColor)

  // A line of the panel. A kind has at most one line for its active buffs, and one for its passive ones.
  struct BuffData {
    engine::Ref<engine::Text> buffText;
    Buff ibuff;  // the buff that last changed the line
    float buffValue = 0, buffValue2 = 0, buffTimer = 0;

    void SetText(engine::Color color) const;
    void SetText() const;
    void RefreshText();  // unused; counts down by a tenth of a second
  };

 private:
  using Lines = std::vector<BuffData>;

  void SetBuffStringAtKind(Buff buff, bool isRemove);
  engine::Ref<engine::Text> newLine(const GameObject& column);
  void removeLine(Lines& lines, Lines::iterator line);
  void verticalScrollMax();

  engine::Ref<MemoryPool> _pool;
  Lines activeBuffDataList, passiveBuffDataList;
  std::vector<Buff> buffList;
};
