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
// One of a class is under way at a time, and the button that sent it waits until the reply has come: no screen needs a
// flag for that. Succeed changes the player's data, wherever the player is by then; after it, or after Failed, the
// callback changes the screen. A callback runs in any case, so it holds its screen by `whileAlive` or `whileCurrent`;
// one that opens something is wrapped in `whileHere` (core/ui/here.h). After a failure on the way none of them runs.
#pragma once

#include "net/transport/http_agent.h"

// What becomes of a request while another of its class, or family, awaits the reply.
enum class Again {
  Dropped,         // with its callback
  DroppedForSame,  // when both are about the same thing, which the first word names: of what stands in rows
  Shared,          // it isn't sent, and its callback hears the other's reply
  Follows,         // it is sent after the other's reply: the last choice counts
  Sent,            // both go
};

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
  static constexpr Again again = Again::Dropped;
  static constexpr bool isOfScene = false;    // nobody needs the reply once the scene is gone
  static constexpr double holdsFor = 0;       // seconds in which the last reply is new enough, and nothing is sent
  static constexpr bool IsCheckState = true;  // tells the player when the reply takes long

  void Succeed() override {}
  void Failed() override { WarnOfError(*this); }

 protected:
  // `record` is what the reply fills: a handler finds there what it has to know of its request.
  static void Post(const Form& form = {}, const Callback& callback = {}, const Self& record = {},
                   const std::function<void(float elapsed)>& stillHolds = {}) {
    if constexpr (Self::again != Again::Sent) {
      const engine::Ref<HttpAgent> other =
          HttpAgent::awaited<Self>(Self::again == Again::DroppedForSame ? &form : nullptr);
      if (other && Self::again == Again::Shared) other->share<Self>(callback);
      if (other && Self::again == Again::Follows)
        other->share<Self>([=](const Self&) { Post(form, callback, record, stillHolds); });
      if (other) return;
    }
    HttpAgent::NEW_WITH_TIME_CHECK<Self>(
        Self::holdsFor,
        [&](HttpAgent& agent) {
          if (!Self::isOfScene) agent.outliveScene();
          if (Self::again != Again::Shared && Self::again != Again::Sent) agent.letPresserWait();
          agent.Request(form, callback, record);
        },
        stillHolds);
  }
};

// Changes nothing: a screen wants to know something, as often as it likes.
template <class Self, class... Shared>
struct Question : ServerRequest<Self, Shared...> {
  static constexpr Again again = Again::Sent;
  static constexpr bool isOfScene = true;
};
