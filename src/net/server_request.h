// The requests to the game server are one family, declared several to a file, so that the protocol can be read at a
// glance: what goes out, what comes back, and what a reply does.
//
//   struct HeroUpgrade : ServerRequest<HeroUpgrade> {
//     int rank = 0, tech = 0, c_gold = 0;
//     FIELDS_WITH(HttpHandler, rank, tech, c_gold)
//
//     static void Request(int hero_id, int new_rank, Callback callback) {
//       Post({{"hero_id", hero_id}, {"new_rank", new_rank}}, callback);
//     }
//     void Succeed() override;   // takes the gold and raises the hero; left out when only the caller uses the reply
//   };
//
// While a reply is awaited the player can press nothing, so no screen has to know what else could happen meanwhile.
// Succeed changes the player's data; after it, or after Failed, the callback changes the screen. A callback runs in any
// case; after a failure on the way none of them does.
#pragma once

#include "core/ui/ignore_clicks.h"
#include "net/http_agent.h"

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
  static constexpr bool isQuiet = false;      // sent beside what the player does, who needn't wait for it
  static constexpr bool isOfScene = false;    // the reply is dropped with the scene
  static constexpr double holdsFor = 0;       // seconds in which the last reply is new enough, and nothing is sent
  static constexpr bool IsCheckState = true;  // tells the player when the reply takes long

  void Succeed() override {}
  void Failed() override { WarnOfError(*this); }

 protected:
  // `record` is what the reply fills: a handler finds there what it has to know of its request.
  static void Post(const Form& form = {}, const Callback& callback = {}, const Self& record = {},
                   const std::function<void(float elapsed)>& stillHolds = {}) {
    HttpAgent::NEW_WITH_TIME_CHECK<Self>(
        Self::holdsFor,
        [&](HttpAgent& agent) {
          if (!Self::isOfScene) agent.outliveScene();
          agent.isQuiet = Self::isQuiet;
          if (!Self::isQuiet) IgnoreClicks::ON(agent, HttpAgent::longestWait);
          agent.Request(form, callback, record);
        },
        stillHolds);
  }
};

// Changes nothing: a screen wants to know something, as often as it likes.
template <class Self, class... Shared>
struct Question : ServerRequest<Self, Shared...> {
  static constexpr bool isOfScene = true;
};
