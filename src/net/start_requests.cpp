#include "net/start_requests.h"

#include "core/logger.h"

namespace {

void tell(const char* request) { Logger::Warning("{0}: there is no server to ask yet", request); }

}  // namespace

void StageStart::Request(int, Callback) { tell("StageStart"); }
void LeagueStart::Request(int, Callback) { tell("LeagueStart"); }
void DefenceStart::Request(int, int, Callback) { tell("DefenceStart"); }
void SummonStart::Request(int, int, Callback) { tell("SummonStart"); }
void FriendlyStart::Request(const std::string&, Callback) { tell("FriendlyStart"); }
