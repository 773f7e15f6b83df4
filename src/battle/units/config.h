// Limits, and the ids of table rows that the code refers to.
#pragma once

struct Config {
  static constexpr int LEVEL_MAX = 99;
  static constexpr int LEVEL_BASIC = 50;

  // Buffs that come without a skill.
  static constexpr int BUFF_ID_STUN = 7000;
  static constexpr int BUFF_ID_FEAR = 7001;
  static constexpr int BUFF_ID_DONT_MOVE = 7003;
  static constexpr int BUFF_ID_DONT_TARGET = 7004;  // after a teleport
  static constexpr int BUFF_ID_LOW_UNIT_KNOCK_DOWN = 7023;
  static constexpr int BUFF_ID_KNOCK_BACK = 7024;
  static constexpr int BUFF_ID_FOR_ALL_SUPERMONSTER = 7025;
  static constexpr int BUFF_ID_PILLAR_KNOCK_DOWN = 3264;

  // Ids of stories, in StageEventScript.
  static constexpr int STAGE_EVENT_TIME_OUT = 5000;
  static constexpr int STAGE_EVENT_LINK_UNIT_DIE = 5001;
};
