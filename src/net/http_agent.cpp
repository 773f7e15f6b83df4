#include "net/http_agent.h"

#include "app/game_end.h"
#include "core/base/capped_sum.h"
#include "core/base/compress_util.h"
#include "core/base/setting_manager.h"
#include "core/base/time_util.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/popup_message_gm.h"
#include "core/ui/ui_define.h"
#include "engine/app/app.h"
#include "engine/base/bytes.h"
#include "engine/base/date.h"
#include "engine/data/json.h"
#include "engine/scene/world.h"
#include "net/credentials.h"
#include "net/http_compression.h"
#include "net/http_wating.h"
#include "net/server_clock.h"
#include "rules/errors.h"

using namespace engine;

REGISTER(HttpAgent)

const std::string HttpAgent::ERROR_NOT_FOUND_SESSION = codeOf(Error::NoSession);
const std::string HttpAgent::ERROR_ANOTHER_DEVICE = codeOf(Error::AnotherDevice);

namespace {

// Seconds of game time until the player sees that a reply is late, and until a message box says so.
constexpr float patience = 2, longPatience = 10;
constexpr float retryInterval = 1;  // seconds
constexpr std::chrono::seconds wholeMinute{int(HttpAgent::longestWait)};

void restart() { GameEnd::DestorySingletonAndGameStart(); }

// The server performs a request once, however often the client or libcurl sends it with the same id.
http::Options inSession(const std::string& requestId, std::chrono::milliseconds timeLimit) {
  http::Options options{.headers = {HttpAgent::SESSION.begin(), HttpAgent::SESSION.end()}, .timeLimit = timeLimit};
  options.headers.emplace_back("Request-Id", requestId);
  return options;
}

// Whether the request failed because of the connection, and not by an HTTP error or a wrong key of the server.
bool isCutOff(const http::Request& request) {
  return request.failed() && request.status() < 400 && !request.isKeyRefused();
}

// The box that says why the game quits or restarts. Several pending requests can fail for one reason, so only the first
// shows it.
Ref<PopupPanel> finalBox;

void tellLast(const std::string& text, void (*then)()) {
  if (!finalBox) finalBox = PopupMessage::MSG_TOP_PARENT("", text, true, then);
}

void tellLostSession() { tellLast(Lang::ERROR_MSG(HttpAgent::ERROR_NOT_FOUND_SESSION), restart); }

// Returns a text by the server's operators in the player's language.
std::string inLanguage(const std::optional<std::vector<std::string>>& texts) {
  const std::size_t language = SettingManager::Instance()->getLocal();
  if (!texts || texts->empty()) return "";
  return language < texts->size() ? (*texts)[language] : texts->front();
}

// Tells the player that the server couldn't save. The request has changed nothing. The player can repeat what he has
// pressed; quiet requests, such as a battle's report, are sent again once he has closed the box. One box is enough for
// all of them.
Ref<PopupMessage> tellNotSaved() { return PopupMessage::MSG_WARNING({}, Lang::ERROR_MSG(int(Error::CannotSave))); }

struct Verdict {
  std::optional<std::string> E;
  FIELDS(E)
};

bool isNotSaved(const http::Request& request) {
  Verdict reply;
  return !request.failed() && !fromJson(request.body(), reply) && reply.E == codeOf(Error::CannotSave);
}

void showServerMessage(const HttpHandler& reply) {
  if (!finalBox)
    finalBox = PopupMessageGM::SHOW(PopupPanel::GET_TOP_PARENT(), inLanguage(reply.S),
                                    TimeUtil::ConverterUTCToTime(inLanguage(reply.CON)), true, quit, false);
}

// Limits every int in a reply to `largestAmount`, and returns how many were larger. Fields that can be larger, such as
// a Unix time, are declared with 64 bits.
int capNumbers(void* value, const Type& type) {
  int beyond = 0;
  if (type.kind == Kind::Record) {
    for (const Field& field : type.fields()) beyond += capNumbers(field.at(value), field.type());
  } else if (type.element) {
    for (std::size_t i = 0; i < type.count(value); ++i) beyond += capNumbers(type.item(value, i), type.element());
  } else if (type.kind == Kind::Int && type.isSigned && type.size == sizeof(int)) {
    int& number = *static_cast<int*>(value);
    beyond = number != capped(number);
    number = capped(number);
  }
  return beyond;
}

}  // namespace

void WarnOfError(const HttpHandler& reply, std::function<void()> okAction) {
  PopupMessage::MSG_WARNING({}, Lang::ERROR_MSG(reply.E.value_or("")), true, std::move(okAction));
}

// ---- Sending

Ref<HttpAgent> HttpAgent::NEW() { return create("HttpAgent")->add<HttpAgent>(); }

std::string HttpAgent::nameOf(const std::type_info& type) {
  const std::string full = detail::typeName(type);
  return full.substr(full.rfind(':') + 1);
}

// If a request of that class was sent less than `seconds` ago, returns how long ago. Otherwise returns nullopt, and
// stores the present time for the request that follows.
std::optional<float> HttpAgent::lastSent(const std::string& name, double seconds) {
  const double now = Date::utcNow().toUnix();
  if (const auto last = HTTP_TIMER.find(name); seconds > 0 && last != HTTP_TIMER.end()) {
    const float elapsed = float(now - last->second);
    if (elapsed >= 0 && elapsed < seconds) return elapsed;
  }
  HTTP_TIMER[name] = now;
  return std::nullopt;
}

bool HttpAgent::isAwaited(const std::string& name) {
  return std::ranges::any_of(findAll<HttpAgent>(), [&name](const Ref<HttpAgent>& agent) {
    return agent->isAwaited_ && agent->pending_.name == name;
  });
}

void HttpAgent::DROP_ALL() {
  for (const Ref<HttpAgent>& agent : findAll<HttpAgent>()) destroy(agent->object());
  HttpWating::Clear();
}

void HttpAgent::outliveScene() { keepAcrossLoads(object()); }

HttpAgent::WebRequest HttpAgent::post(Server server, const Form& args, PendingReply pendingReply) {
  http::Fields form = args.fields;
  if (server != Server::Game) form.emplace_back("machine_id", Credentials().device());
  if (form.empty()) form.emplace_back("t", "1");
  const std::string address = server == Server::Game        ? UIDefine::URL_GAME + pendingReply.name
                              : server == Server::Auth      ? UIDefine::URL_AUTH + pendingReply.name
                              : server == Server::TestLogin ? UIDefine::URL_TEST_LOGIN
                                                            : UIDefine::URL_GAME + "Login";
  return await([=, id = newSecret()](auto limit) { return http::post(address, form, inSession(id, limit)); },
               std::move(pendingReply));
}

HttpAgent::WebRequest HttpAgent::postPictures(const Form& args, const http::Fields& pictures,
                                              PendingReply pendingReply) {
  const std::string address = UIDefine::URL_GAME + pendingReply.name;
  return await([=, id = newSecret()](
                   auto limit) { return http::postPictures(address, args.fields, pictures, inSession(id, limit)); },
               std::move(pendingReply));
}

HttpAgent::WebRequest HttpAgent::get(PendingReply pendingReply) {
  const std::string address = UIDefine::GAME_SERVER_URL + pendingReply.name;
  return await([=](auto limit) { return http::get(address, {.timeLimit = limit}); }, std::move(pendingReply));
}

Form HttpAgent::nickname(const std::string& id) {
  return {{"nickname", id}, {"lang", int(SettingManager::Instance()->getLocal())}};
}

HttpAgent::WebRequest HttpAgent::await(Send send, PendingReply pendingReply) {
  if (pending_.reply) throw std::logic_error("an agent sends one request");
  send_ = std::move(send);
  pending_ = std::move(pendingReply);
  isAwaited_ = true;
  const WebRequest request = send_(wholeMinute);
  start(waitFor(request));
  return request;
}

// ---- Waiting

// Within a session, a request that was cut off is sent again until its minute is over.
Sequence HttpAgent::waitFor(WebRequest request) {
  const GameObject self = object();  // a handler may load another scene
  const double end = gameClock().realTime + longestWait;
  const SequenceHandle watch = start(CheckNetworkState(pending_.IsCheckState && pending_.way != WaitForLogin));
  co_await request;
  while (pending_.way == WaitForRequest && isCutOff(request) && gameClock().realTime + retryInterval < end) {
    co_await realSeconds(retryInterval);
    request = send_(std::chrono::milliseconds(int((end - gameClock().realTime) * 1000)));
    co_await request;
  }
  watch.stop();
  HttpWating::REMOVE(*this);
  if (isQuiet && isNotSaved(request)) {
    const Ref<PopupMessage> told = tellNotSaved();
    co_await until([told] { return !told; });
    start(waitFor(send_(wholeMinute)));
    co_return;
  }
  isAwaited_ = false;  // so that the handler can send the next request of this class
  guarded(pending_.name, [&] { handle(request); });
  destroy(self);
}

Sequence HttpAgent::CheckNetworkState(bool IsCheckState) {
  co_await seconds(patience);
  HttpWating::ADD(*this);
  if (!IsCheckState) co_return;
  co_await seconds(longPatience - patience);
  if (!finalBox) HttpWating::TELL();
}

// ---- Handling the reply

void HttpAgent::handle(const WebRequest& request) {
  if (request.failed()) return tellNetworkError(request.error());
  if (const std::optional<std::string> time = request.header(server_clock::header)) server_clock::hear(*time);
  if (pending_.way == WaitForRequestAndSession) SetCookie(request);
  if (!read(request.body())) return tellNetworkError("unreadable reply");
  if (pending_.way == WaitForLogin && pending_.reply->IsSucceed()) SetCookie(request);
  try {
    dispatch();
  } catch (const UnreadableReply& problem) {
    logWarning(pending_.name + ": " + problem.what());
    return tellNetworkError(problem.what());
  }
  if (pending_.callback) guarded(pending_.name, pending_.callback);
}

// Logs only the field that is wrong, because replies contain passwords and keys.
bool HttpAgent::read(std::string_view body) {
  const auto broken = [this](const std::string& place) {
    logWarning(pending_.name + ": unreadable reply: " + place);
    return false;
  };
  std::string unpacked;
  if (pending_.way == WaitForLogin) {
    HttpCompression packed;
    if (fromJson(body, packed)) return broken("no wrapper");
    std::optional<std::string> text = CompressUtil::Decompression(packed.zip);
    if (!text) return broken("zip");
    body = unpacked = std::move(*text);
  }
  if (body.empty()) return true;  // a success without any fields
  if (const JsonError error = readJson(body, *pending_.type, pending_.fields))
    return broken(error.text.substr(0, error.text.find(':')));
  if (capNumbers(pending_.fields, *pending_.type) > 0)
    logWarning(pending_.name + ": numbers that are too large are capped");
  return true;
}

void HttpAgent::dispatch() {
  HttpHandler& reply = *pending_.reply;
  if (reply.E == codeOf(Error::CannotSave)) tellNotSaved();
  const bool login = pending_.way == WaitForLogin;          // a login shows its errors itself
  if (!reply.IsSucceed()) HTTP_TIMER.erase(pending_.name);  // so that it can be sent again at once
  if (reply.IsSucceed())
    reply.Succeed();
  else if (reply.S)
    showServerMessage(reply);
  else if (reply.E == ERROR_NOT_FOUND_SESSION && !login)
    tellLostSession();
  else if (reply.E == ERROR_ANOTHER_DEVICE && !login)
    tellLast(Lang::ERROR_MSG(*reply.E), quit);
  else
    reply.Failed();
}

// Without a session a restart wouldn't help, so the game quits.
void HttpAgent::tellNetworkError(const std::string& error) {
  if (pending_.way == WaitForRequest)
    tellLostSession();
  else
    tellLast(Lang::MSG("NetworkError"), quit);
  OnNetworkError(error);
}

void HttpAgent::SetCookie(const WebRequest& request) {
  std::optional<std::string> cookie = request.header("SET-COOKIE");
  if (!cookie) return;
  constexpr std::string_view between = "Path=/,";
  for (std::size_t at = 0; (at = cookie->find(between, at)) != cookie->npos;) cookie->erase(at, between.size());
  SESSION["Cookie"] = *cookie;
}
