// Requests about the account: linking a guest to a sign-in, switching to another account, deleting it, and the settings
// for push messages.
#include "login/account_requests.h"
#include "rules/errors.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/community/socket_server.h"
#include "server/game_server.h"
#include "server/sign_in.h"

using namespace engine;
using Call = GameServer::Call;

namespace {

std::string now() { return serverTime(Date::utcNow()); }

const Account& guestOf(const Call& call) {
  require(isGuest(call.game, call.nickname()), Error::BadRequest);
  return call.account();
}

void logOut(const Call& call) { call.game.sockets->closeSockets(std::exchange(call.session.nickname, "")); }

// Links the guest's account to a sign-in token. If the token has another account, refuses and describes that account.
// The guest's id stays valid until the first login by the token, as the client may have missed this reply. Earlier
// links stay valid for the same reason.
template <class T>
void registerLinkRequest(GameServer& game, const char* field) {
  game.answer<T>([=](const Call& call, T& reply) {
    const Account& guest = guestOf(call);
    const std::string token = call.text(field);
    require(!token.empty(), Error::SignInFailed);
    if (const Account* const other = findAccount(call.game, token); other && other->nickname != guest.nickname)
      throw Refusal{Error::AccountTaken, toJson(AccountData{serverTime(other->lastLogin), other->nickname, other->exp,
                                                            int(other->product.size()), int(guest.product.size())})};
    call.game.proofs.save(digestOf(token), {guest.nickname});
    reply.change_time = now();
  });
}

// Logs the guest out, so that the client can log in to the token's account. The guest's account is kept, and this
// device can still log in to it.
template <class T>
void registerMoveRequest(GameServer& game, const char* field) {
  game.answer<T>([=](const Call& call, T& reply) {
    guestOf(call);
    require(findAccount(call.game, call.text(field)), Error::NotFound);
    logOut(call);
    reply.change_time = now();
  });
}

void reset(const Call& call, InitAccount& reply) {
  const std::string nickname = call.nickname();
  require(!call.game.clans->of(nickname), Error::InClan);
  logOut(call);
  for (const auto& forget : call.game.beforeErasing) forget(nickname);
  call.game.accounts.erase(nickname);
  call.draft.reset();
  reply.init_time = now();
}

// Messages about answers from the support can't be switched off, so the kind "customer" is ignored.
void changePush(const Call& call, PushChange& reply) {
  Option::Push& push = call.account().option.push;
  const std::string kind = call.text("kind"), agreed = call.text("agree") == "on" ? "on" : "off";
  if (kind == "advertising") push.advertising = agreed;
  if (kind == "notice") push.notice = agreed;
  if (kind == "mission_complete") push.mission_complete = agreed;
  reply.advertising = push.advertising;
  reply.notice = push.notice;
  reply.mission_complete = push.mission_complete;
  reply.warisland = push.warisland;
}

}  // namespace

void registerAccountRequests(GameServer& game) {
  registerLinkRequest<GuestToGoogle>(game, "token");
  registerLinkRequest<GuestToFacebook>(game, "access_token");
  registerMoveRequest<GuestToMoveGoogle>(game, "token");
  registerMoveRequest<GuestToMoveFacebook>(game, "access_token");
  game.answer<InitAccount>(reset);
  game.answer<PushChange>(changePush);
  // Nothing is stored, as this server sends no push messages.
  game.answer<FcmRegister>(
      [](const Call& call, FcmRegister&) { require(call.text("nickname") == call.nickname(), Error::BadRequest); });
}
