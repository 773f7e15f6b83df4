#include "net/account_requests.h"

#include "core/logger.h"

namespace {

void tell(const char* request) { Logger::Warning("{0}: there is no server to ask yet", request); }

}  // namespace

void InitAccount::Request(Callback) { tell("InitAccount"); }
void GuestToMoveGoogle::Request(const std::string&) { tell("GuestToMoveGoogle"); }
void GuestToMoveFacebook::Request(const std::string&) { tell("GuestToMoveFacebook"); }
