#include "server/rewards.h"
Goods rewards::attendance(int day) {
  return day == 7 ? Goods().AddBallSuper(1) : Goods().AddGold(500 * day).AddBall(3);
}
