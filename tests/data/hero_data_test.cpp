/*
 * Exercises a hero's data from the unit table up to the texts shown to the player. Tests either
 * build a HeroData directly or fill the registry through HeroData::INIT and fetch the shared
 * object with GET. Server replies are handed to Replied without any server, and the outcome is
 * read from the hero's fields and from the answers that the callback collects. The registry and
 * the exploration slots are shared by all heroes, so a test that uses them calls INIT first.
 */
#include "data/player/hero_data.h"
#include "data/player/ability_text.h"
#include "data/player/hero_requests.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_record.h"
#include "data/tables/item_script.h"
#include "data/tables/skin_script.h"
#include "engine/base/date.h"
#include "game_test.h"
#include "unit_cells.h"

using namespace engine;

namespace {

using Answers = std::vector<bool>;

struct HeroDataTest : GameTest {
  HeroDataTest() { UIDataManager::Instance()->Init(); }

  // Fills the registry with one owned hero, while the table's other heroes stay available as not
  // owned, and returns the registry's own object.
  static SharedRef<HeroData> login(const HeroInfo& owned, const HeroWorkInfo& work = {}) {
    HeroData::INIT({owned}, work);
    return HeroData::GET(owned.id);
  }
  static std::string unixTime(double secondsFromNow) {
    return std::to_string(std::int64_t(Date::utcNow().toUnix() + secondsFromNow));
  }
};

// The callback keeps a reference, so the vector must outlive it. Unlike a flag, the vector also
// shows whether a reply answers at all.
HeroData::Result into(Answers& answers) {
  return [&answers](bool succeeded) { answers.push_back(succeeded); };
}

template <class Reply>
Reply refused() {
  Reply reply;
  reply.E = "12";
  return reply;
}

}  // namespace

// The hero's own value is column + rank * increase, raised to at least 1 for the first five
// abilities; only then does the item add its value + tech * increase. In the last case Hp is 1000
// + 10 * 55 + 200 + 5 * 20 = 1850. Raising first matters: attack speed 0.6 with an item of 5 must
// give 6, not 5.6.
TEST_F(HeroDataTest, AbilitiesFollowRankAndTech) {
  struct Case {
    const char* what;
    UnitCells unit;  // columns 18 to 27: abilities; from 29 on: their increase per rank
    ItemScript item;
    int rank, tech;
    Ability expected;
    int power;
  };
  ItemScript hammer;
  hammer.Hp = 200, hammer.HpValue = 20;
  hammer.Atk = 10, hammer.AtkValue = 2;
  hammer.AtkSpeed = 5;
  hammer.Critical = 2;
  hammer.CriticalDamage = 0.25f;
  hammer.RandomDamage = 4, hammer.RandomDamageValue = 1;
  hammer.RegenHp = 1;
  hammer.BreakRegenHp = 2;
  // The sums beside the expected power weigh each ability, such as 0.4 per Hp and 4 per Atk, and
  // the fraction is dropped: 2868.64 gives 2868, where rounding would give 2869.
  const Case cases[] = {
      {"what is below 1 is 1",
       {{18, "1000"}, {21, "0.6"}},
       {},
       0,
       0,
       {.Hp = 1000, .Atk = 1, .Def = 1, .AtkSpeed = 1, .MoveSpeed = 1},
       436},  // 400 + 4 + 4 + 27.5 + 0.8
      {"an item adds to that",
       {{18, "1000"}, {21, "0.6"}},
       hammer,
       0,
       0,
       {.Hp = 1200,
        .Atk = 11,
        .Def = 1,
        .AtkSpeed = 6,
        .MoveSpeed = 1,
        .CriticalRate = 2,
        .CriticalDamage = 0.25f,
        .RandomDamage = 4,
        .Regen = 1,
        .BreakRegen = 2},
       752},  // 480 + 44 + 4 + 165 + 0.8 + 15.36 + 0.06 + 40.56 + 1.6 + 0.8 = 752.18
      {"rank 10 and tech 5",
       {{18, "1000"},
        {19, "100"},
        {20, "50"},
        {21, "30"},
        {22, "20"},
        {23, "8"},
        {24, "0.5"},
        {29, "55"},
        {30, "3"},
        {31, "1"},
        {32, "0.5"},
        {33, "0.25"}},
       hammer,
       10,
       5,
       {.Hp = 1850,
        .Atk = 150,
        .Def = 60,
        .AtkSpeed = 40,
        .MoveSpeed = 22.5f,
        .CriticalRate = 10,
        .CriticalDamage = 0.75f,
        .RandomDamage = 9,
        .Regen = 1,
        .BreakRegen = 2},
       2868},  // 740 + 600 + 240 + 1100 + 18 + 76.8 + 0.18 + 91.26 + 1.6 + 0.8 = 2868.64
  };
  for (const Case& one : cases) {
    UnitCells unit = one.unit;
    unit[0] = unit[6] = unit[14] = "1";
    content->add("unit", unitLine(unit));
    ASSERT_TRUE(StageUnitScript::INIT());

    HeroData hero(1, one.rank, one.tech);
    hero.Item = std::make_shared<ItemScript>(one.item);
    // Item was set directly, so the abilities have to be computed again before they are compared.
    hero.updateAbility();
    // The comparison is exact, which works since the inputs are whole numbers, halves and
    // quarters, apart from 0.6, which is raised to 1.
    for (const auto stat :
         {&Ability::Hp, &Ability::Atk, &Ability::Def, &Ability::AtkSpeed, &Ability::MoveSpeed, &Ability::CriticalRate,
          &Ability::CriticalDamage, &Ability::RandomDamage, &Ability::Regen, &Ability::BreakRegen})
      EXPECT_EQ(hero.*stat, one.expected.*stat) << one.what;
    EXPECT_EQ(hero.Power, one.power) << one.what;
  }
}

TEST_F(HeroDataTest, RegistryContainsAllHeroes) {
  // Spray 99 must come back as 0, m0 and m4 make two mods despite the free slots between them, and
  // s = 2 selects the second additional skill.
  const auto maren = login({.id = 1, .skin = 1, .spray = 99, .r = 12, .t = 3, .s = 2, .i = 1, .m0 = 101, .m4 = 102});
  EXPECT_EQ(HeroData::GET_HERO_DATAS().front(), maren);
  EXPECT_TRUE(maren->IsOwn);
  EXPECT_EQ(maren->GetFace(), "maren_1");
  EXPECT_EQ(maren->GetSkinID(), 1);
  EXPECT_EQ(maren->GetSprayID(), 0);
  EXPECT_EQ(maren->GetModCount(), 2);
  EXPECT_EQ(&maren->GetSelectedSkill(), &maren->GetAdditionalSkill2());

  // A hero the account lacks still has an entry, with the item its unit names as default, no skin
  // in its face name, and computed abilities.
  const auto quill = HeroData::GET(9);
  EXPECT_FALSE(quill->IsOwn);
  EXPECT_EQ(quill->Item, ItemScript::GET(quill->UNIT_SCRIPT->default_item));
  EXPECT_EQ(quill->GetFace(), "quill");
  EXPECT_GT(quill->Power, 0);
  EXPECT_EQ(&quill->GetSelectedSkill(), &quill->GetAdditionalSkill1());
  EXPECT_FALSE(HeroData::GET(101)) << "a monster is no hero";

  EXPECT_TRUE(HeroData::CheckHeroRankTech(12, 3));
  EXPECT_FALSE(HeroData::CheckHeroRankTech(12, 4));
  EXPECT_EQ(HeroData::GET_FOCUSING_HERO("inkmoth"), "Tobin");
  EXPECT_EQ(HeroData::GET_FOCUSING_HERO("nobody"), "");
}

TEST_F(HeroDataTest, UnknownHeroHasEmptyData) {
  // An id without a unit must still leave the getters usable, with empty texts and MISS as defence
  // kind.
  const HeroData unknown({.id = 999, .r = 50}, false);
  EXPECT_EQ(unknown.GetFace(), "");
  EXPECT_EQ(unknown.GetName(), "");
  EXPECT_EQ(unknown.GetSelectedSkill().SkillName, "");
  EXPECT_EQ(unknown.GetDefenceKind(), Unit::DEFENCE_KIND::MISS);
  EXPECT_FALSE(unknown.IsWork());
}

TEST_F(HeroDataTest, ExplorationSlotsAndTimes) {
  // Slots 0 and 2 hold heroes 1 and 5, each for 4 hours; hero 0 marks a free slot. Slot 0 claims
  // to end in 36,000 seconds, but the remaining time is limited to its 4 hours, 14,400 seconds. A
  // finished slot has a negative remaining time.
  HeroWorkInfo work{{1, 0, 5, 0, 0, 0, 0, 0, 0}, {4, 0, 4, 0, 0, 0, 0, 0, 0}, std::vector<std::string>(9, "0")};
  work.exploration_time[0] = unixTime(36'000);
  work.exploration_time[2] = unixTime(-60);
  const auto maren = login({.id = 1}, work), thessa = HeroData::GET(5);
  EXPECT_EQ(HeroData::GET_EXPLORATION_COUNT(), 2);
  EXPECT_EQ(HeroData::GET_EXPLORATION_COUNT_AT_RACE(Unit::RACE::HISTORY), 1);
  EXPECT_EQ(HeroData::GET_EXPLORATION_REMAIN_TIME(0), 4 * 3600);
  EXPECT_NEAR(HeroData::GET_EXPLORATION_REMAIN_TIME(2), -60, 5);
  EXPECT_EQ(HeroData::GET_EXPLORATION_REMAIN_TIME_AT_RACE(Unit::RACE::MYTHOLOGY), 0);
  EXPECT_EQ(HeroData::GET_EXPLORATION_REMAIN_TIME_AT_RACE(Unit::RACE::LITERATURE), -1);
  EXPECT_TRUE(maren->IsWork());
  EXPECT_FALSE(maren->IsWorkEnd());
  EXPECT_TRUE(thessa->IsWorkEnd());

  HeroData::SET_EXPLORATION(2, 0, "0", 0);
  EXPECT_FALSE(thessa->IsWork());
  HeroData::INIT({}, {{1}, {4}, {"soon"}});  // the reply is too short and contains an invalid time
  EXPECT_EQ(HeroData::GET_EXPLORATION_COUNT(), 1);
  EXPECT_EQ(HeroData::GET_EXPLORATION_TIME(0), 0);
}

// A refused upgrade doesn't call back at all. For an overclock an accepted reply is not yet a
// success: tech unchanged at 50 answers false and counts in OverclockFail, 51 answers true.
TEST_F(HeroDataTest, UpgradesFollowServerReplies) {
  const auto maren = login({.id = 1, .r = 50, .t = 50, .i = 1});
  const float hp = maren->Hp;
  Answers answers;
  HeroUpgrade upgraded;
  upgraded.rank = 51;
  upgraded.tech = 50;
  maren->Replied(refused<HeroUpgrade>(), into(answers));
  EXPECT_EQ(answers, Answers());
  maren->Replied(upgraded, into(answers));
  EXPECT_EQ(answers, Answers{true});
  EXPECT_EQ(maren->Rank, 51);
  EXPECT_GT(maren->Hp, hp);

  HeroOverclock overclocked;
  overclocked.rank = 51;
  overclocked.tech = 50;
  maren->Replied(refused<HeroOverclock>(), into(answers));
  maren->Replied(overclocked, into(answers));  // the attempt has failed
  EXPECT_EQ(answers, (Answers{true, false}));
  EXPECT_EQ(UserRecord::Instance()->OverclockFail, 1);
  overclocked.tech = 51;
  maren->Replied(overclocked, into(answers));
  EXPECT_EQ(answers, (Answers{true, false, true}));
  EXPECT_EQ(maren->Tech, 51);
}

// Here, unlike with upgrades, a refusal does answer, with false. Item id 999 still counts as
// accepted and leaves Item null; Atk falls, while RandomDamage keeps the value it had with item
// 12.
TEST_F(HeroDataTest, EquipmentFollowsServerReplies) {
  const auto ditto = login({.id = 12, .i = 12});  // item 12 adds random damage
  const float random = ditto->RandomDamage, atk = ditto->Atk;
  ASSERT_GT(random, 0);
  Answers answers;
  ditto->Replied(refused<ItemEquip>(), into(answers));
  EXPECT_EQ(ditto->Item, ItemScript::GET(12));
  ItemEquip unknown;
  unknown.item_id = 999;
  ditto->Replied(unknown, into(answers));
  EXPECT_FALSE(ditto->Item);
  EXPECT_LT(ditto->Atk, atk);
  EXPECT_EQ(ditto->RandomDamage, random);

  ModEquip mod;
  mod.mod_index = 2;
  mod.mod_id = 103;
  ditto->Replied(refused<ModEquip>(), into(answers));
  EXPECT_EQ(ditto->GetModCount(), 0);
  ditto->Replied(mod, into(answers));
  EXPECT_EQ(ditto->ModID[2], 103);
  EXPECT_EQ(answers, (Answers{false, true, false, true}));
}

// A legendary skin adds its id to the casting and cheering sounds, so casting sound 3 with skin 4
// ends in 4_3; the sound for being hit stays the same.
TEST_F(HeroDataTest, SoundsFollowLegendarySkins) {
  HeroData maren({.id = 1}, true);
  EXPECT_EQ(maren.GetCastingSound(3), "casting_maren_3");
  const auto legendary = std::make_shared<SkinScript>();
  legendary->ID = 4;
  legendary->Rank = UIDefine::LEGENDARY;
  maren.activeSkinScript = legendary;
  EXPECT_EQ(maren.GetCastingSound(3), "casting_maren_4_3");
  EXPECT_EQ(maren.GetCheerSound(), "cheer_maren_4");
  EXPECT_EQ(maren.GetGetHitSound(), "gethit_maren");
  maren.ApplySkin(1);
  EXPECT_EQ(maren.GetCheerSound(), "cheer_maren");
}

TEST_F(HeroDataTest, RecordTextShowsBestMode) {
  HeroData maren({.id = 1}, true);
  EXPECT_EQ(maren.GetTopRankRecordText(),
            "<color=#E29D3BFF>Maren in the league</color>\n<size=16>- Too few battles to tell yet.</size>\n");
  // World has 99 battles, which is too few to be judged, so despite its equal rank of 1 the text
  // names Defence with 150.
  maren.SetDefenceFromServer(150, 100);
  maren.SetDefenceRankFromServer(1);
  maren.SetWorldFromServer(99, 99);
  maren.SetWorldRankFromServer(1);
  EXPECT_NE(maren.GetTopRankRecordText().find("Maren in Defence"), std::string::npos);
  maren.SetLeagueFromServer(500, 300);
  maren.SetLeagueRankFromServer(1);
  EXPECT_EQ(maren.GetTopRankRecordText(),
            "<color=#E29D3BFF>Maren in the league</color>\n<size=16>- 500 battles, <color=#7BBD2FFF>300</color> won, "
            "No. <color=#E29D3BFF>1</color></size>\n");
  EXPECT_TRUE(maren.GetRecordText().starts_with("World\n<size=16>- Too few battles to tell yet.</size>\n\nLeague\n"));
}

TEST_F(HeroDataTest, AbilityTextExcludesItem) {
  HeroData maren(1, 0, 0);
  const int health = int(maren.UNIT_SCRIPT->hero_hp), attack = int(maren.UNIT_SCRIPT->hero_atk);
  EXPECT_EQ(maren.GetAbilityText(false),
            format("HP {0}\nAttack {1}\nDefence 55\nAttack speed 36\nMovement speed 22", health, attack));
  EXPECT_TRUE(maren.GetAbilityText(true).starts_with(format("- HP {0}\n- Attack {1}", health, attack)));
  // In float 28.8 + 57.6 falls slightly short of 86.4, so the text must round rather than print
  // every digit.
  EXPECT_EQ(abilityNumber(28.8f + 50 * 1.152f), "86.4") << "not 86.39999";
}
