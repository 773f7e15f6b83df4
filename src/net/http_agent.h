// Sends one request to the game server and handles its reply. It is an object of the scene that sent the request, and
// is destroyed with it, except after `outliveScene`. Features declare their requests as in server_request.h; only a few
// use this class directly.
#pragma once

#include <chrono>
#include <map>
#include <memory>
#include <unordered_map>

#include "engine/base/event.h"
#include "engine/net/http.h"
#include "engine/scene/component.h"
#include "net/form.h"
#include "net/http_handler.h"

struct TestLogin;

class HttpAgent : public engine::Component {
  COMPONENT(HttpAgent, engine::Component)
  template <class T>
  using Callback = std::function<void(const T& reply)>;
  using WebRequest = engine::http::Request;

  static const std::string ERROR_NOT_FOUND_SESSION, ERROR_ANOTHER_DEVICE;

  // Headers of every form post: the session cookie, once there is one.
  static inline std::map<std::string, std::string> SESSION;
  // Gets the cause when a request fails on the network, or its reply is unreadable.
  static inline engine::Event<std::string> OnNetworkError;

  // Creates an agent, which can send one request.
  static engine::Ref<HttpAgent> NEW();
  // Calls `send`, unless a request of class T was sent less than `seconds` ago; then it calls `tooSoon`.
  template <class T>
  static void NEW_WITH_TIME_CHECK(double seconds, const std::function<void(HttpAgent& agent)>& send,
                                  const std::function<void(float elapsed)>& tooSoon = {}) {
    if (const std::optional<float> elapsed = lastSent(NAME<T>(), seconds)) {
      if (tooSoon) tooSoon(*elapsed);
    } else {
      send(*NEW());
    }
  }
  // Whether a request of class T is pending.
  template <class T>
  static bool awaited() {
    return isAwaited(NAME<T>());
  }
  // Drops all pending requests; their replies are ignored.
  static void DROP_ALL();

  // Keeps the agent when the scene changes, because the reply changes the player's data.
  void outliveScene();
  static constexpr float longestWait = 60;  // seconds after which the connection counts as lost
  bool isQuiet = true;                      // whether the player can go on while the request is pending

  template <class T>
  static void TIME_CHECK_CLEAR() {
    HTTP_TIMER.erase(NAME<T>());
  }
  static void TIME_CHECK_CLEAR() { HTTP_TIMER.clear(); }
  static void INIT_TIME_CHECK() { HTTP_TIMER.clear(); }

  // Posts the form to "Game/" and the name of the class.
  template <class T>
  WebRequest Request(const Form& args, const Callback<T>& callback, const T& record = {}) {
    return post(Server::Game, args, pendingReply(WaitForRequest, callback, record));
  }
  // Does the same with pictures: the bytes of PNG files by the names of their fields.
  template <class T>
  WebRequest Request(const Form& args, const engine::http::Fields& argsByte, const Callback<T>& callback) {
    return postPictures(args, argsByte, pendingReply(WaitForRequest, callback, T()));
  }
  // Posts the form and the device's id to "Auth/" and the name of the class.
  template <class T>
  WebRequest RequestAuth(const Form& args, const Callback<T>& callback, const T& record = {}) {
    return post(Server::Auth, args, pendingReply(WaitForRequest, callback, record));
  }
  // Does the same for a request whose reply sets the session's cookie.
  template <class T>
  WebRequest RequestAuthAnsSession(const Form& args, const Callback<T>& callback, const T& record = {}) {
    return post(Server::Auth, args, pendingReply(WaitForRequestAndSession, callback, record));
  }
  // Requests the address that is named after the class, without any fields.
  template <class T>
  WebRequest RequestNew(const Callback<T>& callback = {}) {
    return get(pendingReply(WaitForRequest, callback, T()));
  }
  // Logs in. The reply is the player's whole state, and is compressed.
  template <class T = TestLogin>
  WebRequest Login(const Form& args) {
    return post(Server::Login, args, pendingReply(WaitForLogin, Callback<T>(), T()));
  }
  // Logs in by nickname alone, for developers.
  template <class T = TestLogin>
  WebRequest LoginAs(const std::string& id) {
    return post(Server::TestLogin, nickname(id), pendingReply(WaitForLogin, Callback<T>(), T()));
  }

  // The number in a battle's report is the count of earlier reports in this session, multiplied by a secret of the
  // session. So the server can check that none is repeated or left out.
  static void SET_PACKET_NUMBER(std::int32_t number) { packetCount = 0, packetNumber = number; }
  static std::int32_t GET_PACKET_NUMBER() {
    return std::int32_t(std::uint32_t(packetCount) * std::uint32_t(packetNumber));
  }
  static void INC_PACKET_NUMBER() { ++packetCount; }

  // "StageStart": what the server calls the request.
  template <class T>
  static std::string NAME() {
    return nameOf(typeid(T));
  }

 private:
  enum class Server { Game, Auth, Login, TestLogin };
  // The last two set the session's cookie. After a network failure they quit the game; other requests restart it.
  enum Way { WaitForRequest, WaitForRequestAndSession, WaitForLogin };

  // What handling a reply needs to know of the request's class.
  struct PendingReply {
    Way way;
    std::string name;
    bool IsCheckState;
    std::shared_ptr<HttpHandler> reply;
    const engine::Type* type;
    void* fields;  // the reply, as an address for `type`
    std::function<void()> callback;
  };

  template <class T>
  static PendingReply pendingReply(Way way, const Callback<T>& callback, const T& record) {
    const auto reply = std::make_shared<T>(record);
    PendingReply made{way, NAME<T>(), true, reply, &engine::typeOf<T>(), reply.get(), {}};
    if (callback) made.callback = [reply, callback] { callback(*reply); };
    if constexpr (requires { T::IsCheckState; }) made.IsCheckState = T::IsCheckState;
    return made;
  }

  static std::string nameOf(const std::type_info& type);
  static bool isAwaited(const std::string& name);
  static std::optional<float> lastSent(const std::string& name, double seconds);
  static Form nickname(const std::string& id);

  WebRequest post(Server server, const Form& args, PendingReply pendingReply);
  WebRequest postPictures(const Form& args, const engine::http::Fields& pictures, PendingReply pendingReply);
  WebRequest get(PendingReply pendingReply);
  using Send = std::function<WebRequest(std::chrono::milliseconds timeLimit)>;
  WebRequest await(Send send, PendingReply pendingReply);

  engine::Sequence waitFor(WebRequest request);
  engine::Sequence CheckNetworkState(bool IsCheckState);
  void handle(const WebRequest& request);
  bool read(std::string_view body);
  void dispatch();
  void tellNetworkError(const std::string& error);
  static void SetCookie(const WebRequest& request);

  static inline std::unordered_map<std::string, double> HTTP_TIMER;  // when each class was last sent, in Unix time
  static inline std::int32_t packetCount = 0, packetNumber = 0;

  PendingReply pending_{};
  Send send_;  // sends the request, each time with the same id
  bool isAwaited_ = false;
};

// Shows an error in the usual way: a message box with the text for its code.
void WarnOfError(const HttpHandler& reply, std::function<void()> okAction = {});
