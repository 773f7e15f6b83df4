// Handles the client's requests. An operation is declared with the class that the client sends, and fills the record
// that the client will read:
//
//   game.answer<SessionCheck>([](const GameServer::Call&, SessionCheck& reply) { reply.connect = true; });
//
// `call.account()` is the caller's account to work on. What the operation changes is saved before the reply goes out,
// unless it refuses (refusal.h) or the disk does (database.h). All of this runs on the server's thread alone, and
// uses no manager and no table of the client.
#pragma once

#include <chrono>
#include <deque>
#include <functional>
#include <set>
#include <unordered_map>

#include "engine/net/http_server.h"
#include "net/encrypted.h"
#include "net/server_request.h"
#include "rules/errors.h"
#include "server/dice.h"
#include "server/game_tables.h"
#include "server/refusal.h"
#include "server/result_cache.h"
#include "server/store.h"

struct Account;
class Clans;
class SocketServer;
struct TestLogin;

// Which player a secret identifies. The secret is the id of a guest's device, or the token of a sign-in. It isn't
// stored itself: its digest is the record's key.
struct Proof {
  std::string nickname;
  bool isGuests = false;
  FIELDS(nickname, isGuests)
};

class GameServer {
 public:
  struct Session {
    std::string key;            // hex
    int packetBase = 0;         // see HttpAgent::GET_PACKET_NUMBER
    int packetCount = 0;        // battles reported so far
    std::string nickname = {};  // empty until the login
    std::string device = {};    // the machine_id of the client's device
    std::string host = {};      // by which the client reached this server: "127.0.0.1:8088"
    std::string ticket = {};    // set by the login; proves that a web socket belongs to the player
    bool isOusted = false;      // whether its player has logged in on another device
    // The latest replies by the ids of their requests, so that a request that is repeated after a broken connection
    // isn't executed twice.
    std::deque<std::pair<std::string, std::shared_ptr<const std::string>>> replies = {};
  };

  // A request being handled: its form fields and the client's session.
  struct Call {
    const engine::http::Fields& form;
    Session& session;
    GameServer& game;
    mutable std::shared_ptr<Account> draft = {};  // a copy of the account, once account() was called

    Account& account() const;  // refuses before the login
    const std::string& nickname() const;
    Account& draftOf(const Account& account) const;
    std::string text(std::string_view name) const;  // empty if there is no such field
    int number(std::string_view name) const;        // 0 if there is no such field
    // Returns the encrypted fields; refuses if they are damaged.
    template <class Record>
    Record bin() const {
      const std::optional<Record> record = Decrypt<Record>(text("bin"), session.key);
      require(record.has_value(), Error::BadRequest);
      return *record;
    }
  };

  // The files are those of the content's packages "tables" and "battle"; what the server keeps lies below `dataFolder`.
  GameServer(const engine::FileSource& tableFiles, std::unique_ptr<const engine::FileSource> battleFiles,
             const engine::Path& dataFolder);
  ~GameServer();

  const engine::Path data;
  const GameTables tables;
  const std::unique_ptr<const engine::FileSource> battleFiles;
  mutable Database database;
  mutable ResultCache resultCache;
  Store<std::string> facts;  // texts about the server itself, by name
  Store<Account> accounts;   // by nickname
  Store<Proof> proofs;       // by digestOf(secret)
  Dice dice;
  std::vector<Account> rivals;
  // Called with the nickname of an account before it is erased, so that the next player of that name inherits nothing.
  std::vector<std::function<void(const std::string& nickname)>> beforeErasing;
  const std::unique_ptr<Clans> clans;
  const std::unique_ptr<SocketServer> sockets;

  bool allowsDeveloperLogin = false;  // whether a nickname is enough to log in
  // Seconds of a steady clock, which setting the system's clock doesn't change. Tests and the tour set their own.
  std::function<double()> stopwatch = [] {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
  };

  // Creates an account, and replaces one of the same name.
  const Account& createAccount(const std::string& nickname);
  // Returns all accounts and rivals.
  std::vector<const Account*> players() const;
  const Account* findPlayer(const std::string& nickname) const;  // nullptr if there is none
  bool hasAccount(const std::string& nickname) const;            // also one that can't be read; false for rivals
  bool isRival(const Account& player) const;
  // Returns the reply to a login, without clan and addresses. Updates the account to the current day; the caller has to
  // save it.
  TestLogin loginReply(Account& account) const;

  // Logs the player in with this session. Sessions on other devices end, because a player has only one.
  void logIn(Session& session, const std::string& nickname);
  const Session* sessionOf(const std::string& nickname) const;  // nullptr if the player isn't logged in

  // Registers a login. Its replies are compressed, refusals included.
  void answerLogin(const std::string& name, std::function<TestLogin(const Call& call)> operation);
  template <class T>
  void answer(std::function<void(const Call& call, T& reply)> operation) {
    operations_[HttpAgent::NAME<T>()] = [operation = std::move(operation)](const Call& call) {
      T reply;
      operation(call, reply);
      return engine::toJson(reply);
    };
  }

  engine::HttpServer::Response operator()(const engine::HttpServer::Request& request);

 private:
  using Operation = std::function<std::string(const Call&)>;

  // The reply, or the refusal.
  std::string perform(const Operation& operation, const engine::HttpServer::Request& request);
  engine::HttpServer::Response exchangeKey(const engine::HttpServer::Request& request);

  std::unordered_map<std::string, Session> sessions_;  // by cookie
  std::unordered_map<std::string, Operation> operations_;
  std::set<std::string> logins_;  // names of the operations that log in
};
