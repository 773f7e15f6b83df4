#include "net/lineup_requests.h"

#include "core/logger.h"

void HeroSetLineup::Request(LineupManager::KIND kind, const std::string& lineup, const std::string&, Callback) {
  Logger::Warning("HeroSetLineup {0} {1}: there is no server to ask yet", int(kind), lineup);
}
void HeroSetFormation::Request(LineupManager::KIND kind, int formation, Callback) {
  Logger::Warning("HeroSetFormation {0} {1}: there is no server to ask yet", int(kind), formation);
}
