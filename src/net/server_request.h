// Base class of the requests to the game server. Each class declares the whole request: the fields that it sends, those
// of the reply, and what the reply changes.
//
//   struct ResearchReward : ServerRequest<ResearchReward> {
//     int research_id = 0;
//     FIELDS_WITH(HttpHandler, research_id)
//
//     static void Request(int goal, const Callback& callback) { Post({{"research_id", goal}}, callback); }
//     void Succeed() override;  // takes the price and adds the reward; left out when only the caller uses the reply
//   };
//
// Unless `isQuiet` is set, the player can press nothing while a request is pending, so screens needn't handle other
// changes meanwhile. When the reply arrives, Succeed changes the player's data, or Failed shows the error; after
// either, the callback changes the screen. After a network failure none of the three is called.
#pragma once

#include "core/ui/ignore_clicks.h"
#include "net/http_agent.h"

// `Shared` are records of fields that several replies have in common. A class that uses them lists its own fields with
// FIELDS_WITH(ServerRequest, ...).
template <class Self, class... Shared>
struct ServerRequest : HttpHandler, Shared... {
  using Callback = HttpAgent::Callback<Self>;

  template <class Reply>
  static void listFields(engine::Fields& list) {
    HttpHandler::listFields<Reply>(list);
    (Shared::template listFields<Reply>(list), ...);
  }

  // Defaults, which each class can change.
  static constexpr bool isQuiet = false;    // whether the player can go on while the request is pending
  static constexpr bool isOfScene = false;  // whether the reply is dropped with the scene
  // Seconds after a request in which it isn't sent again, because the last reply is new enough.
  static constexpr double minInterval = 0;
  static constexpr bool IsCheckState = true;  // whether the player is told when the reply takes long

  void Succeed() override {}
  void Failed() override { WarnOfError(*this); }

 protected:
  // The reply is read into a copy of `record`, in which its handler also finds what it needs to know of the request.
  static void Post(const Form& form = {}, const Callback& callback = {}, const Self& record = {},
                   const std::function<void(float elapsed)>& stillHolds = {}) {
    HttpAgent::NEW_WITH_TIME_CHECK<Self>(
        Self::minInterval,
        [&](HttpAgent& agent) {
          if (!Self::isOfScene) agent.outliveScene();
          agent.isQuiet = Self::isQuiet;
          if (!Self::isQuiet) IgnoreClicks::ON(agent, HttpAgent::longestWait);
          agent.Request(form, callback, record);
        },
        stillHolds);
  }
};

// A request that changes nothing, but gets data for a screen.
template <class Self, class... Shared>
struct ReadRequest : ServerRequest<Self, Shared...> {
  static constexpr bool isOfScene = true;
};
