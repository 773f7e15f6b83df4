#include "data/user_record.h"

#include <algorithm>

REGISTER(UserRecord)

void UserRecord::UpdateGetHeroID(int id) {
  if (std::ranges::count(HeroCollection, id) == 0) HeroCollection.push_back(id);
}
