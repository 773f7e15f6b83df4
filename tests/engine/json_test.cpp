#include "engine/data/json.h"

#include <gtest/gtest.h>

#include <map>

using namespace engine;

namespace {

enum class Race { NONE = -1, HISTORY, MYTHOLOGY = 5 };

struct Skill {
  int id = 0;
  float power = 1;
  std::vector<Skill> follow;
  FIELDS(id, power, follow)
};

struct Hero {
  std::int64_t id = 7;
  std::string name = "?";
  Race race = Race::HISTORY;
  std::vector<Skill> skills;
  OrderedMap<std::string, int> stats;
  std::map<int, bool> seen;
  std::optional<std::string> title;
  std::array<std::uint8_t, 2> pair{};
  Vec3 place{0};
  Color color;
  FIELDS(id, (name, "Name"), race, skills, stats, seen, title, pair, place, color)
};

struct Twins {
  int first = 0, second = 0;
  FIELDS((first, "twin"), (second, "twin"))
};

}  // namespace

TEST(Json, RoundTripKeepsFieldOrder) {
  Hero hero;
  hero.id = 9007199254740993;  // more than a double holds
  hero.name = "마렌 \"the\"\nsmith";
  hero.race = Race::MYTHOLOGY;
  hero.skills = {{1, 0.1f, {{2, 1e-7f, {}}}}};
  hero.stats = {{"z", 1}, {"a", 2}};
  hero.seen = {{3, true}};
  hero.pair = {1, 255};
  const std::string text = toJson(hero, {.names = true});
  EXPECT_EQ(
      text,
      R"({"id":9007199254740993,"Name":"마렌 \"the\"\nsmith","race":"MYTHOLOGY",)"
      R"("skills":[{"id":1,"power":0.1,"follow":[{"id":2,"power":1e-07,"follow":[]}]}],)"
      R"("stats":{"z":1,"a":2},"seen":{"3":true},"pair":[1,255],"place":{"x":0,"y":0,"z":0},"color":"#FFFFFFFF"})");
  Hero back;
  EXPECT_FALSE(fromJson(text, back)) << fromJson(text, back).text;
  EXPECT_EQ(toJson(back, {.names = true}), text);
  EXPECT_NE(toJson(hero).find("\"race\":5"), std::string::npos);
}

TEST(Json, MissingKeysKeepDefaults) {
  Hero hero;
  ASSERT_FALSE(fromJson(R"({"unknown":{"x":[1]},"Name":null,"title":"","race":0})", hero));
  EXPECT_EQ(hero.id, 7);
  EXPECT_EQ(hero.name, "?");
  EXPECT_EQ(hero.title, "");
  ASSERT_FALSE(fromJson(R"({"title":null, "id":"12"})", hero));
  EXPECT_FALSE(hero.title);
  EXPECT_EQ(hero.id, 12);
}

TEST(Json, DuplicateKeysAreRejected) { EXPECT_THROW(toJson(Twins()), std::logic_error); }

TEST(Json, ErrorsNameThePlaceAndChangeNothing) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"id":1,"skills":[{"id":1},{"follow":[{"id":"x"}]}]})", "skills[1].follow[0].id: not a number"},
      {R"({"id":1,"skills":{}})", "skills: not a list"},
      {R"({"pair":[1,256]})", "pair[1]: number out of range"},
      {R"({"pair":[1]})", "pair: a list of another length"},
      {R"({"race":"ROMANCE"})", "race: no value is called ROMANCE"},
      {R"([])", "not an object"},
  };
  for (const auto& [text, error] : cases) {
    Hero hero;
    EXPECT_EQ(fromJson(text, hero).text, error);
    EXPECT_EQ(hero.id, 7);
  }
  Hero hero;
  for (const char* broken : {"", "{", "{\"id\":1", "<html>", "{\"id\":1}}"})
    EXPECT_TRUE(fromJson(broken, hero).text.starts_with("no JSON: ")) << broken;
}
