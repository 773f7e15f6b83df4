#include "data/tables/buff_script.h"

#include "core/tables/lang.h"
#include "data/tables/buff_string.h"
#include "game_test.h"

namespace {

struct BuffScriptTest : GameTest {
  BuffScriptTest() {
    content->add("desc",
                 "\"buff_string_parameter_2\",\"\",\"Attack\",\"\",\"\"\n"
                 "\"buff_string_parameter_3\",\"\",\"Armour lost\",\"\",\"\"\n"
                 "\"buff_string_parameter_103\",\"\",\"On the ground\",\"\",\"\"\n"
                 "\"buff_string_parameter_104\",\"\",\"Stun\",\"\",\"\"\n"
                 "\"buff_string_parameter_347\",\"\",\"Reach\",\"\",\"\"\n");
    Lang::Instance()->init();
    content->add("buff_string", "2,,1,%\r\n3,,3,%\r\n103,,2,0\r\n104,,0,0\r\n340,,0,0\r\n347,,1,0\r\n");
    EXPECT_TRUE(BuffString::INIT());
  }
  std::string describe(const std::string& kindAndValues) {
    content->add("buff", "9,0," + kindAndValues + ",0,0,0,0\n50,0,2,1,20,0,5,0,0,0,0\n");
    return BuffScript::INIT() ? BuffScript::GET(9)->BuffToString() : "no table";
  }
};

}  // namespace

TEST_F(BuffScriptTest, BuffDescription) {
  const std::pair<const char*, const char*> cases[] = {
      {"2,1,12.5,0,0", "Attack 12.5%"},
      {"2,1,-10,0,3", "Attack -10% (3s)"},
      {"2,1,0.335,0,0.25", "Attack 0.34% (0.25s)"},
      {"3,2,10,0,3", "Armour lost -10% (3s)"},
      {"347,1,1.5,0,0", "Reach 1.5"},
      {"104,6,7,0,2", "Stun (2s)"},
      {"103,6,0.5,0,9", "On the ground +0.5s"},
      {"103,6,-0.5,0,9", "On the ground -0.5s"},
      {"340,6,30,1,50", "Below 30% HP: Attack 20% (5s) ×1"},
      {"340,6,30,1,9", "Below 30% HP:  ×1"},  // the buff refers to itself
      {"5,6,30,1,9", ""},                     // a kind without a text
  };
  for (const auto& [buff, text] : cases) EXPECT_EQ(describe(buff), text) << buff;
}

TEST_F(BuffScriptTest, ExceptionPassiveBuffKinds) {
  BuffScript buff;
  const auto apart = [&](int kind) {
    buff.Kind = Unit::BUFF_KIND(kind);
    return buff.IsExceptionPassiveBuff();
  };
  EXPECT_FALSE(apart(500));
  EXPECT_TRUE(apart(501));
  EXPECT_TRUE(apart(515));
  EXPECT_FALSE(apart(516));
  EXPECT_TRUE(apart(521));
  EXPECT_FALSE(apart(526));
}
