// What a skill adds to a blow: the higher the rank of who strikes, the more.
#pragma once

constexpr float skillDamage(int damage, int rank) { return (float(rank) * 0.125f + 1) * float(damage); }
