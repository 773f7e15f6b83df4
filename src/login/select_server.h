// The panel that waits for a touch before the login, and the list for choosing another game server.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "net/session_requests.h"

class SelectServer : public engine::Component {
  COMPONENT(SelectServer, engine::Component)

  GameObject TouchPanel, SelectServerPanel;
  std::vector<GameObject> ButtonList;  // each with a CanvasGroup and the labels "code" and "state"
  engine::Ref<engine::Button> Ok;
  GameObject TouchButton, TouchText;
  FIELDS(TouchPanel, SelectServerPanel, ButtonList, Ok, TouchButton, TouchText)

  void setServer();  // uses the stored server; if there is none, the player chooses
  void ShowServerSelectUI();
  void ServerSelect(int index);
  void ClickSelectOK();
  OPERATIONS(setServer, ShowServerSelectUI, ServerSelect, ClickSelectOK)

  void setServerList(const ServerList& reply);

  void onEnabled() override;

 private:
  void serverAutoSelect();
  void requestList();
  void useServer(const std::string& gameCode);
  void ShowTouchButton();

  std::vector<ServerList::Server> severList;  // one per visible button
  std::string selectedServerGameCode;
};
