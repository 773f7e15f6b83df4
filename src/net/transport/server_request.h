// The requests to the game server are one family, declared several to a file, so that the protocol can be read at a
// glance: what goes out, what comes back, how often, and what a reply does.
//
//   struct HeroUpgrade : ServerRequest<HeroUpgrade> {
//     static constexpr double interval = 5;
//     int rank = 0, tech = 0, c_gold = 0;
//     FIELDS_WITH(HttpHandler, rank, tech, c_gold)
//
//     static void Request(int hero_id, int new_rank, Callback callback) {
//       Post({{"hero_id", hero_id}, {"new_rank", new_rank}}, callback);
//     }
//     void Succeed() override;   // takes the gold; left out when only the caller uses the reply
//   };
//
// A reply finds its own request: first Succeed or Failed runs, then the callback, then all of it is released. After a
// failure on the way, or once the scene that sent it is gone, neither runs. A callback holds its screen as a Ref, which
// may be none by then. What a class needs at the end in any case, it does in `static void Ended()`.
#pragma once

#include "net/transport/http_agent.h"

// Keys that several replies share are a record of their own, named behind the class; such a class lists its own with
// FIELDS_WITH(ServerRequest, ...).
template <class Self, class... Shared>
struct ServerRequest : HttpHandler, Shared... {
  using Callback = HttpAgent::Callback<Self>;

  template <class Reply>
  static void listFields(engine::Fields& list) {
    HttpHandler::listFields<Reply>(list);
    (Shared::template listFields<Reply>(list), ...);
  }

  // Classes may say otherwise.
  static constexpr double interval = 0;       // seconds; another one within them is dropped, and its callback with it
  static constexpr bool IsCheckState = true;  // tells the player when the reply takes long
  // A gift is taken once, however often the player taps: while the reply is awaited, the same request again is dropped
  // like one that comes too soon.
  static constexpr bool isOnce = false;

  void Succeed() override {}
  void Failed() override { WarnOfError(*this); }

 protected:
  // `record` is what the reply fills: a handler finds there what it has to know of its request.
  static void Post(const Form& form = {}, const Callback& callback = {}, const Self& record = {},
                   const std::function<void(float elapsed)>& tooSoon = {}) {
    if (Self::isOnce && HttpAgent::isUnderWay<Self>(form)) return;
    HttpAgent::NEW_WITH_TIME_CHECK<Self>(
        Self::interval, [&](HttpAgent& agent) { agent.Request(form, callback, record); }, tooSoon);
  }
};
