// Things that the player receives together, e.g. for a battle or with a mail. Built from a server's reply:
//   AddResourceData().AddGold(reply.gold).AddMod(reply.mods)
// and credited by `UserData::IncResouce`. Ids of 0 are ignored.
#pragma once

#include <vector>

class AddResourceData {
 public:
  using Numbers = std::vector<int>;

  int gold = 0;
  int chip = 0;
  int ball = 0;
  int ballSuper = 0;
  // Ids, with one entry per copy.
  Numbers mod, item, skin, hero, spray, banner;

  AddResourceData& AddGold(int value) { return sum(gold, {value}); }
  AddResourceData& AddGold(const Numbers& values) { return sum(gold, values); }
  AddResourceData& AddChip(int value) { return sum(chip, {value}); }
  AddResourceData& AddChip(const Numbers& values) { return sum(chip, values); }
  AddResourceData& AddBall(int value) { return sum(ball, {value}); }
  AddResourceData& AddBall(const Numbers& values) { return sum(ball, values); }
  AddResourceData& AddBallSuper(int value) { return sum(ballSuper, {value}); }
  AddResourceData& AddBallSuper(const Numbers& values) { return sum(ballSuper, values); }

  AddResourceData& AddMod(int value, int count = 1) { return append(mod, value, count); }
  AddResourceData& AddMod(const Numbers& values) { return append(mod, values); }
  AddResourceData& AddItem(int value, int count = 1) { return append(item, value, count); }
  AddResourceData& AddItem(const Numbers& values) { return append(item, values); }
  AddResourceData& AddSpray(int value, int count = 1) { return append(spray, value, count); }
  AddResourceData& AddSpray(const Numbers& values) { return append(spray, values); }
  AddResourceData& AddSkin(int value) { return append(skin, value, 1); }
  AddResourceData& AddBanner(int value) { return append(banner, value, 1); }
  AddResourceData& AddHero(int value) { return append(hero, value, 1); }

 private:
  AddResourceData& sum(int& amount, const Numbers& values);
  AddResourceData& append(Numbers& ids, int id, int count);
  AddResourceData& append(Numbers& ids, const Numbers& more);
};
