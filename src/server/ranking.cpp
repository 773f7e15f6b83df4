/*
 * Ranks players and rivals by a score that the caller of the class defines. The sorted entries
 * come from the game's result cache and may be a little old, whereas the asking player's own score
 * is computed anew. The methods therefore pass over that player's cached entry, or correct for it,
 * and use the new score instead.
 */
#include "server/ranking.h"

#include "server/account.h"
#include "server/game_server.h"

// The cache knows a ranking by its name alone, so two different scores must never share one; the
// league puts its week into the name.
Ranking::Ranking(const GameServer& game, const Account& caller, const std::string& name, const Score& scoreOf,
                 std::chrono::seconds lasting)
    : game_(game),
      caller_(caller),
      ownScore_(scoreOf(caller)),
      entries_(game.resultCache.get<std::vector<Entry>>(game, "ranking " + name, lasting,
                                                        [&] { return entriesOf(game, scoreOf); })) {}

std::vector<Ranking::Entry> Ranking::entriesOf(const GameServer& game, const Score& scoreOf) {
  std::vector<Entry> entries;
  // A player without a score gets no entry. Accounts have 0 as `rival` and rivals count from 1,
  // which nearest() uses to break ties.
  const auto enter = [&](const Account& player, int rival) {
    if (const std::optional<int> score = scoreOf(player)) entries.push_back({*score, rival, player.nickname});
  };
  for (const auto& [nickname, account] : game.accounts.all()) enter(account, 0);
  for (std::size_t i = 0; i < game.rivals.size(); ++i) enter(game.rivals[i], int(i) + 1);
  std::ranges::sort(entries, &Entry::isBefore);
  return entries;
}

std::vector<Ranking::Row> Ranking::top(std::size_t length) const {
  std::vector<Row> rows;
  const auto add = [&](int score, const Account* player) {
    // Equal scores share a place and the next one skips: 90, 80, 80, 70 get places 1, 2, 2, 4.
    const bool isEqual = !rows.empty() && rows.back().score == score;
    if (player) rows.push_back({isEqual ? rows.back().place : int(rows.size()) + 1, score, player});
  };
  std::optional<Entry> own;
  if (ownScore_) own = {*ownScore_, 0, caller_.nickname};
  for (const Entry& entry : *entries_) {
    if (rows.size() >= length) break;
    // The exchange empties `own`, so the caller is entered just once, ahead of the first entry
    // that comes after it.
    if (own && own->isBefore(entry)) add(std::exchange(own, {})->score, &caller_);
    if (entry.nickname != caller_.nickname) add(entry.score, game_.findPlayer(entry.nickname));
  }
  // `own` is still set if the caller comes after all the entries seen; the resize below cuts the
  // row off if the list was already full.
  if (own) add(own->score, &caller_);
  rows.resize(std::min(rows.size(), length));
  return rows;
}

Ranking::Row Ranking::own() const { return ownScore_ ? Row{placeOf(*ownScore_), *ownScore_, &caller_} : Row(); }

int Ranking::placeOf(int score) const {
  // This search needs the entries sorted by falling score. Equal scores don't count as ahead.
  const auto end = std::ranges::partition_point(*entries_, [=](const Entry& entry) { return entry.score > score; });
  const bool isHimselfAhead =
      std::any_of(entries_->begin(), end, [&](const Entry& entry) { return entry.nickname == caller_.nickname; });
  // If the caller fell from 70 to 50 and the cache holds 90, 70, 60, then three entries are ahead,
  // one of them his own: 1 + 3 - 1 = place 3.
  return 1 + int(end - entries_->begin()) - isHimselfAhead;
}

std::vector<const Account*> Ranking::nearest(int score, std::size_t count) const {
  std::vector<std::pair<int, const Entry*>> others;
  for (const Entry& entry : *entries_)
    if (entry.nickname != caller_.nickname) others.emplace_back(std::abs(entry.score - score), &entry);
  // Only the first `count` need sorting. At equal distance, such as 95 and 105 from 100, accounts
  // precede rivals. Players who can't be found any more are dropped, so the result may be shorter.
  const auto end = others.begin() + std::ptrdiff_t(std::min(others.size(), count));
  std::partial_sort(others.begin(), end, others.end(), [](const auto& a, const auto& b) {
    return std::tie(a.first, a.second->rival, a.second->nickname) <
           std::tie(b.first, b.second->rival, b.second->nickname);
  });
  std::vector<const Account*> players;
  for (auto other = others.begin(); other != end; ++other)
    if (const Account* const player = game_.findPlayer(other->second->nickname)) players.push_back(player);
  return players;
}
