// The player's party in the conquest, as the server describes it. Once all members but the master are ready, a client
// that shows the room counts down and starts the game by itself; others start it when the first ConquestGame arrives.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "core/ui/view.h"
#include "engine/base/event.h"
#include "modes/war_island/conquest/party_room_data.h"

class PopupAlarm;

class ConquestPartyManager : public Singleton<ConquestPartyManager> {
  COMPONENT(ConquestPartyManager, Singleton<ConquestPartyManager>)

  enum State { None = 0, Search = 1, PartyIn = 2, Game = 3 };

  using PartyRoomData = ::PartyRoomData;
  struct PartyUserData {
    std::string nickname, clanname;
    std::vector<int> line_up, line_up_skin;  // may have fewer entries than there are places
    int contribute = 0;                      // stars
    bool isReady = false, isBadConnect = false;
    int reward = 0;  // number of the member's box, from 1; the server doesn't send it
  };
  struct MacroChatData {
    int macroId = 0;
    std::string nickname;
  };

  // How the player has asked to enter a room: on the conquest's page, or by accepting an invitation.
  enum class Entry { None, Page, Invitation };

  static const int NON_ACTION_TIME;  // seconds after which a member who isn't ready leaves the room

  State NowState = None;
  std::string Adress;         // address of the socket server
  int balance = 0;            // as in ConquestLogin
  bool isLoggedIn = false;    // whether the server has answered the login on this connection
  Entry entry = Entry::None;  // set until the server has answered the request to enter
  bool isLeaving = false;     // whether the server has yet to confirm that the player has left the room
  int rank = 0;               // grade, 0 to 5
  std::string masterNickname;
  bool isSecret = false;
  bool isGameStartCounting = false;
  std::vector<PartyUserData> UserList;

  static inline engine::Event<> OnChangeUserData, OnChangePartyData, onGameStart;
  static inline engine::Event<State> OnChangeState;
  static inline engine::Event<const MacroChatData&> OnReviceChat;
  // Seconds left to get ready, and whether they are counting down.
  static inline engine::Event<int, bool> OnChangeNoAction;

  bool isInRoom() const { return NowState == PartyIn || NowState == Game; }
  const PartyUserData* member(const std::string& nickname) const;  // nullptr if there is no such member
  bool IsPartyMaster(const std::string& nickname) const { return nickname == masterNickname; }
  bool IsPartyMaster() const;
  bool isUserReady() const;
  bool isAllReady() const;       // apart from the master
  int GetSameClanCount() const;  // party members of the player's clan, including the player

  void onLogin(const std::string& address, bool isPlaying);
  void ConnectSocket();
  void CloseSocket();

  // The player's requests. They take effect when the server has answered; only leaving and cancelling a search do so at
  // once.
  void OnClickSearch(int grade);
  void searchCancel();
  void OnClickCreate(int grade, bool sceret);
  void OnClickReady();
  void ChangeSecret();
  void BanishUser(const std::string& nickname);
  void DelegateUser(const std::string& nickname);
  void SendMacroChat(int id);
  void InviteUser(const std::string& nickname);
  void ExitParty();
  void OutParty();
  void OnClickStart();  // starts the game; called when the countdown is over, or when the server reports the game

  // Called when messages arrive from the server.
  void ChangeState(State newState);
  void ChangeRoomData(const PartyRoomData& info);
  void PartySearchStart(int avgTime);  // searches again in a moment
  void SearchComplete();
  void Invite(int roomRank, const std::string& nickname);
  void OnReady(const std::string& nickname, bool is_ready);
  void OnContribute(const std::string& nickname, int points);  // `points`: the member's total
  void ChangeSecret(bool is_secret);
  void Delegate(const std::string& nickname);
  void BanishUser(int share = 0);     // removes the player from the party; `share`: gold for his part in the game
  void OnEntryLost();                 // called after a login if the player isn't in the room that he wanted to enter
  void OnReconnect(bool isBanished);  // called after a login if the player isn't in a room
  void OnReturn();                    // resumes the game that is still running
  void ReciveMacro(const MacroChatData& data);

  void onCreated() override;
  void onDestroyed() override;

 private:
  engine::Sequence logIn();
  engine::Sequence rejoin();
  engine::Sequence enter(Entry way, std::function<void()> ask);
  engine::Sequence keepConnected();
  void searchAgain();
  void nonActionWaitCheck();
  void nonActionWaitStartCheck();
  void nonActionWaitReadyCheck();
  engine::Sequence nonActionWait();
  engine::Sequence turnTo(View view);

  engine::SequenceHandle connecting, entering, returning, coNonActionReady, turning;
  engine::Ref<PopupAlarm> popupAlarm;  // the last invitation
};
