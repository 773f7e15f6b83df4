// Damage that a skill adds to a hit; it increases with the attacker's rank.
#pragma once

constexpr float skillDamage(int damage, int rank) { return (float(rank) * 0.125f + 1) * float(damage); }
