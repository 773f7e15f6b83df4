// What a touch on a hero's slot opens: whom the hero goes for, and a line for each kind of buff that it carries. The
// lines follow the battle for as long as it is open.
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

  bool isActive = false;  // open; the lines stay when it closes

  void ShowHeroInfo(const HeroData& hero, std::vector<Buff> buffs);
  void HideHeroInfo() { isActive = false; }
  // While it is open.
  void AddBuff(const Buff& buff);
  void RemoveBuff(const Buff& buff);
  void RefreshBuff();  // the times that are left

  engine::Ref<engine::Text> NameText, PatternNameText, PatternDescText;
  engine::Ref<engine::ScrollView> BuffScrollView;
  GameObject BuffContents, DebuffContents, TextPrototype;
  engine::ThemeColor BuffColor{{0.45f, 0.61f, 0.93f, 1}}, DebuffColor{{0.95f, 0.59f, 0.59f, 1}};
  FIELDS(NameText, PatternNameText, PatternDescText, BuffScrollView, BuffContents, DebuffContents, TextPrototype,
         BuffColor, DebuffColor)

  // A kind has at most one line for its active buffs, and one for its passive ones.
  struct BuffData {
    engine::Ref<engine::Text> buffText;
    Buff ibuff;  // the last that it was filled from
    float buffValue = 0, buffValue2 = 0, buffTimer = 0;

    void SetText(engine::Color color) const;
    void SetText() const;
    void RefreshText();  // a tick later, where no battle tells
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
