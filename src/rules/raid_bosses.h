// The bosses of the raids, by their ids in the tables "unit" and "summon". The conquest has some of them, too.
#pragma once

namespace raidBoss {

inline constexpr int overdue = 9400, rubout = 9410, mildew = 9420, dogear = 9430, bookworm = 9440;
inline constexpr int all[] = {overdue, rubout, mildew, dogear, bookworm};

}  // namespace raidBoss
