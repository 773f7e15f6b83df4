// The player's party in the conquest, as the server tells of it. No message starts the game: every device does that by
// itself, once all but the master are ready.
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
    std::vector<int> line_up, line_up_skin;  // may be short
    int contribute = 0;                      // stars
    bool isReady = false, isBadConnect = false;
    int reward = 0;  // the number of a box, from 1; the server tells of none
  };
  struct MacroChatData {
    int macroId = 0;
    std::string nickname;
  };

  static const int NON_ACTION_TIME;  // seconds, after which a member who isn't ready leaves

  State NowState = None;
  std::string Adress;  // of the socket server
  int rank = 0;        // 0 to 5
  std::string masterNickname;
  bool isSecret = false;
  bool isGameStartCounting = false;
  std::vector<PartyUserData> UserList;

  static inline engine::Event<> OnChangeUserData, OnChangePartyData, onGameStart;
  static inline engine::Event<State> OnChangeState;
  static inline engine::Event<const MacroChatData&> OnReviceChat;
  static inline engine::Event<int, bool> OnChangeNoAction;  // the seconds left, and whether they count

  bool isMapOpen() const;     // where the player sees the party
  bool isMapInSight() const;  // and no panel lies on it
  bool isGameOpen() const { return NowState == Game && isMapOpen(); }
  bool isInRoom() const { return NowState == PartyIn || NowState == Game; }
  const PartyUserData* member(const std::string& nickname) const;  // none when there is no such member
  bool IsPartyMaster(const std::string& nickname) const { return nickname == masterNickname; }
  bool IsPartyMaster() const;
  bool isUserReady() const;
  bool isAllReady() const;       // the master needn't be
  int GetSameClanCount() const;  // with the player

  void onLogin(const std::string& address, bool isPlaying);
  void tellOfEnd(bool isWon, int gold, bool isInMailbox);  // of the game, which went on without the player
  void ConnectSocket();
  void CloseSocket();

  // What the player asks for. Nothing changes before the server has answered, but for leaving.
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
  void OnClickStart();  // the countdown is over

  // What the server's messages bring.
  void ChangeState(State newState);
  void ChangeRoomData(const PartyRoomData& info);
  void PartySearchStart(int avgTime);  // asks again in a moment
  void SearchComplete();
  void Invite(int roomRank, const std::string& nickname);
  void OnReady(const std::string& nickname, bool is_ready);
  void OnContribute(const std::string& nickname, int points);  // all that they have by now
  void ChangeSecret(bool is_secret);
  void Delegate(const std::string& nickname);
  void BanishUser(int share = 0);  // it is the player who must go, with so much gold for what he has done
  void OnReconnect();              // after a lost connection, which has cost the place in the room
  void OnReturn();                 // to the game that still runs
  void ReciveMacro(const MacroChatData& data);

  void onCreated() override;
  void onDestroyed() override;

 private:
  engine::Sequence logIn();
  engine::Sequence rejoin();
  engine::Sequence showEnd(bool isWon, int gold, bool isInMailbox);
  void tellOfRunningGame();
  engine::Sequence whenConnected(std::function<void()> ask);
  void keepConnected();
  void searchAgain();
  void nonActionWaitCheck();
  void nonActionWaitStartCheck();
  void nonActionWaitReadyCheck();
  engine::Sequence nonActionWait();
  engine::Sequence turnTo(View view);
  engine::Sequence inviteWhenFree(int roomRank, std::string nickname);
  void showInvitation(int roomRank, const std::string& nickname);
  void leaveLostGame();

  engine::SequenceHandle connecting, returning, coNonActionReady, turning, inviting;
  engine::Ref<PopupAlarm> popupAlarm;  // of the last invitation
  engine::Ref<PopupAlarm> reminder;    // of the game that goes on
  bool isLeftBehind = false;           // the party has set out, and the player hasn't seen its map yet
  bool isCalled = false;               // since then, or since a battle
  bool isReminded = false;             // the same at home
};
