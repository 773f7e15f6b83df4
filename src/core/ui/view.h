// The screens of the lobby. The numbers are their indices in the `ViewList` of UIFlow.scene.
#pragma once

enum class View {
  main = 0,
  book = 1,
  league = 2,
  message = 3,
  world = 4,
  hero = 5,
  item = 6,
  relayStation = 7,
  research = 8,
  mod = 9,
  mission = 10,
  WarIsland = 11,
  none1 = 12,
  lineup = 13,
  none = 14,
  clan_info = 15,
  question = 16,
  clan_main = 17,
  clan_guest = 18,
  tutorialHeroSelect = 19,
  conquest_main = 20,
  weekly_reward = 21,
};
