#include "net/login_handlers.h"

#include "core/logger.h"
#include "engine/device/services.h"

void GoogleLoginHandler::logout() { engine::services().games->signOut(); }
void FacebookLoginHandler::logout() { engine::services().social->logOut(); }

void GoogleLoginHandler::changeAccount() { Logger::Warning("GuestToGoogle: there is no server to ask yet"); }
void FacebookLoginHandler::changeAccount() { Logger::Warning("GuestToFacebook: there is no server to ask yet"); }
