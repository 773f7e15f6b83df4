#include <map>
#include <set>

#include "battle/buffs/buff_text_manager.h"
#include "battle/fx/effect_layer_manager.h"
#include "battle/hud/setting_panel.h"
#include "buff_test.h"
#include "core/base/setting_manager.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

constexpr auto debuff = Unit::BUFF_SORT::DEBUFF;
// Ids of rows in the buff table.
constexpr int attackUp = 121, invulnerable = 3403, shortStun = 101, longStun = 138;

struct BuffLookTest : BuffTest {
  BuffLookTest() { showEffects(true); }
  static void showEffects(bool on) {
    SettingManager::Instance()->settingData.battleSettings[SettingPanel::EFFECT_EFFECT] = on;
  }

  const GameObject maren = stand(marenId, BLUE), blot = stand(blotId, RED);
};

}  // namespace

TEST_F(BuffLookTest, BuffTextsOfAUnitTakeTurns) {
  using Texts = std::vector<std::string>;
  put(maren, {BUFF_RATE_ATK, 10});
  put(maren, {BUFF_RATE_DEF, -10, 0, 60, debuff});
  put(maren, {BUFF_RATE_GET_DAMAGE, -10});
  put(blot, {BUFF_SILENCE, 0, 0, 60, debuff});
  put(blot, {BUFF_RATE_ATK, 10});
  EXPECT_EQ(floating(), (Texts{"Attack up", "Silence"}));
  kill(blot);
  app->runFor(1);
  EXPECT_EQ(floating(), (Texts{"Silence", "Defence down"}));
  app->runFor(0.9f);
  EXPECT_EQ(floating().back(), "Damage taken down");

  put(maren, {BUFF_HERO_OUT, 0, 0, 1});
  destroy(blot);
  app->frame();
  EXPECT_EQ(floating(), Texts());
  ASSERT_TRUE(playUntil([&] { return maren->active(); }, 2));
  put(maren, {BUFF_RATE_ATK, 10});
  hub().bufftextmanager->CheckBuffText(maren, BuffTextManager::TEXT_TYPE::BUFF, "stale", false, true, BUFF_STUN);
  hub().bufftextmanager->CheckBuffText(maren, true, "at once", false);
  app->runFor(1);
  EXPECT_EQ(floating(), (Texts{"Attack up", "at once"}));
  app->runFor(1.2f);
  EXPECT_EQ(floating(), Texts());
}

TEST_F(BuffLookTest, ResistedTextWaitsForItsTurn) {
  const int stun = write({BUFF_STUN, 0, 0, 1, debuff}), fear = write({BUFF_FEAR, 0, 0, 1, debuff});
  give(maren, {BUFF_STUN_RESIST, 100});
  give(maren, {BUFF_FEAR_RESIST, 100});
  app->runFor(3);
  put(maren, {BUFF_RATE_ATK, -10, 0, 60, debuff});
  for (const int id : {stun, fear, stun}) buffs(maren).addActiveBuff(id, blot);
  app->runFor(1);
  EXPECT_EQ(floating(), std::vector<std::string>{"Resisted"});
}

TEST_F(BuffLookTest, CrowdedTextsDontOverlapOrRepeat) {
  const Units huddle{maren, place(tobinId, BLUE, {9.4f, 0, 3.8f}, NO_AI), place(CORVIN, BLUE, {8.6f, 0, 4.6f}, NO_AI)};
  for (const GameObject& unit : huddle) put(unit, {BUFF_RATE_ATK, 10});
  put(huddle[0], {BUFF_SILENCE, 0, 0, 60, debuff});
  put(huddle[1], {BUFF_RATE_DEF, -10, 0, 60, debuff});
  put(huddle[2], {BUFF_RATE_GET_DAMAGE, -10});
  put(blot, {BUFF_RATE_ATK, 10});
  const auto seen = [] {
    std::multiset<std::string> texts;
    for (const Ref<Text>& text : hub().BuffTextUI->getAllInChildren<Text>())
      if (text->isEnabled()) texts.insert(text->text());
    return texts;
  };
  EXPECT_EQ(seen(), (std::multiset<std::string>{"Attack up", "Attack up"}));
  app->runFor(1);
  picture("buff_huddle");
  EXPECT_EQ(seen(), (std::multiset<std::string>{"Attack up", "Silence", "Defence down", "Damage taken down"}));

  std::vector<Rect> places;
  for (const Ref<Text>& text : hub().BuffTextUI->getAllInChildren<Text>()) {
    if (!text->isEnabled()) continue;
    const Vec3 centre = text->object().position();
    const Rect own{centre.x - text->preferredWidth() / 2, centre.y, text->preferredWidth(), text->fontSize()};
    for (const Rect& other : places) {
      const Rect shared = intersection(own, other);
      EXPECT_FALSE(shared.width > 0 && shared.height > 0) << text->text();
    }
    places.push_back(own);
  }
}

TEST_F(BuffLookTest, BuffEffectsShowOnceAndEnd) {
  const auto shows = [&](const char* name) { return buffs(maren).isExistEffect(name); };
  for (const int id : {attackUp, attackUp, attackUp, invulnerable}) buffs(maren).addActiveBuff(id, blot);
  EXPECT_EQ(buffs(maren).effectList.size(), 2u);
  app->runFor(2);
  EXPECT_FALSE(shows("buffed_attack_up"));
  EXPECT_TRUE(shows("buffed_invulnerable"));

  // The pooled object is now used for another unit.
  buffs(blot).addActiveBuff(attackUp, maren);
  buffs(maren).RemoveExceptionActiveBuff(blot, BUFF_RATE_ATK);
  buffs(maren).removeEffect("buffed_attack_up");
  EXPECT_TRUE(buffs(blot).isExistEffect("buffed_attack_up"));

  const GameObject glow = buffs(maren).effectList.at(0).object;
  buffs(maren).DetachEffectsParent();
  EXPECT_FALSE(glow->isWithin(*maren));
  buffs(maren).SetEffectsParent();
  EXPECT_TRUE(glow->isWithin(*maren));
  app->runFor(3);
  EXPECT_FALSE(glow->active());

  showEffects(false);
  buffs(maren).addActiveBuff(invulnerable, blot);
  EXPECT_FALSE(shows("buffed_invulnerable"));
}

TEST_F(BuffLookTest, SharedEffectStaysUntilLastBuffEnds) {
  const_cast<BuffScript&>(*BuffScript::GET(longStun)).Effect2 = "buffed_invulnerable";
  for (const int id : {shortStun, longStun}) buffs(blot).addActiveBuff(id, maren, false, true, true);
  for (const bool isStunned : {true, false}) {
    ASSERT_TRUE(playUntil([&] { return buffs(blot).getBuffCount() == int(isStunned); }, 5));
    for (const char* effect : {"buffed_stun", "buffed_invulnerable"})
      EXPECT_EQ(buffs(blot).isExistEffect(effect), isStunned) << effect;
  }
}

TEST_F(BuffLookTest, EffectsOfBuffTableAreShown) {
  std::map<std::string, int> effects;
  for (const TableRow<BuffScript>& row : BuffScript::GET_LIST())
    if (row->Effect1 != "0") effects.emplace(row->Effect1, row->ID);
  std::vector<std::pair<GameObject, int>> units;
  for (const auto& [name, id] : effects) {
    const auto i = int(units.size());
    units.emplace_back(place(blotId + i % 3, RED, {4.5f + 2.2f * float(i % 6), 0, 2 + 4 * float(i / 6)}, NO_AI), id);
  }
  EffectLayerManager::getInstance().toggleAll(true);
  app->runFor(2);
  for (const auto& [unit, id] : units) {
    buffs(unit).addActiveBuff(id, maren, false, true, true);
    EXPECT_TRUE(buffs(unit).isExistEffect(BuffScript::GET(id)->Effect1)) << id;
  }
  app->runFor(0.45f);
  picture("buff_effects");
}
