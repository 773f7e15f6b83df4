#include "net/new.h"

#include "core/ui_define.h"
#include "engine/net/http.h"

// Nobody waits for the answer.
void New::Request() { engine::http::get(UIDefine::GAME_SERVER_URL + "New"); }
