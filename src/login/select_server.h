// The panel that waits for the player's touch, and the list from which another game server can be chosen.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "net/session_requests.h"

class SelectServer : public engine::Component {
  COMPONENT(SelectServer, engine::Component)

  GameObject TouchPanel, SelectServerPanel;
  std::vector<GameObject> ButtonList;  // each with a CanvasGroup and the labels "code" and "state"
  GameObject TouchButton, TouchText;
  FIELDS(TouchPanel, SelectServerPanel, ButtonList, TouchButton, TouchText)

  void setServer();  // the stored one; without one the player chooses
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

  std::vector<ServerList::Server> severList;  // one for each button that shows
  std::string selectedServerGameCode;
};
