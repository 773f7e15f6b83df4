// The player's party in the conquest, as the server tells of it. So far it has no screens and starts no game.
#pragma once

#include <array>
#include <deque>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "engine/base/event.h"

class PopupAlarm;

class ConquestPartyManager : public Singleton<ConquestPartyManager> {
  COMPONENT(ConquestPartyManager, Singleton<ConquestPartyManager>)

  enum State { None = 0, Search = 1, PartyIn = 2, Game = 3 };

  // Each list has an entry for every member.
  struct PartyRoomData {
    int rank = 0;
    bool secret = false;
    std::string master;
    std::vector<std::string> nickname, clanname;
    std::vector<std::vector<int>> line_up, line_up_skin;
    std::vector<int> contribute;
    std::deque<bool> ready, connect;
    FIELDS(rank, secret, master, nickname, clanname, line_up, line_up_skin, contribute, ready, connect)

    bool isWhole() const;
  };
  struct PartyUserData {
    std::string nickname, clanname;
    std::vector<int> line_up, line_up_skin;
    int contribute = 0;
    bool isReady = false, isBadConnect = false;
  };
  struct MacroChatData {
    int macroId = 0;
    std::string nickname;
  };

  static constexpr std::array priceByRank{2000, 4000, 6000, 8000, 10000, 15000};  // gold, by the party's rank
  static bool isRank(int rank);

  State NowState = None;
  std::string Adress;  // of the socket server
  int rank = 0;        // 0 to 5
  std::string masterNickname;
  bool isSecret = false;
  std::vector<PartyUserData> UserList;
  int averageSearchTime = 0;  // seconds

  static inline engine::Event<> OnChangeUserData, OnChangePartyData;
  static inline engine::Event<State> OnChangeState;
  static inline engine::Event<const MacroChatData&> OnReviceChat;

  void ConnectSocket();
  void CloseSocket();

  // What the server's messages bring.
  void ChangeState(State newState);
  void ChangeRoomData(const PartyRoomData& info);
  void PartySearchStart(int avgTime);  // asks again in a moment
  void SearchComplete();
  void Invite(int roomRank, const std::string& nickname);
  void OnReady(const std::string& nickname, bool is_ready);
  void ChangeSecret(bool is_secret);
  void Delegate(const std::string& nickname);
  void BanishUser();  // it is the player who must go
  void ReciveMacro(const MacroChatData& data) { OnReviceChat(data); }

  void onDestroyed() override;

 private:
  engine::Sequence logIn();
  void searchAgain();

  engine::SequenceHandle connecting;
  engine::Ref<PopupAlarm> popupAlarm;  // of the last invitation
};
