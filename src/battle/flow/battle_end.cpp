#include "battle/flow/battle_end.h"

#include <algorithm>

#include "battle/commands/helper_command.h"
#include "core/base/compress_util.h"
#include "data/player/ui_data_manager.h"
#include "net/req_key.h"

Form BattleEnd::report(Form first) {
  first.fields.emplace_back("result", CompressUtil::Compression(UIDataManager::Instance()->battleLog));
  first.fields.emplace_back("bin", ReqKey::Encrypt(BinParameters{HttpAgent::GET_PACKET_NUMBER()}));
  return first;
}

void SupplyBoxes::SetSupplyOpenCount(std::string_view log) {
  const auto opensBox = [](std::string_view line) {
    const std::optional<CommandPacket> packet = HelperCommand::buildCommandPacket(line);
    return packet && packet->command == Command::commandOpenSupplyBox;
  };
  supplyOpenCount = int(std::ranges::count_if(HelperCommand::linesOf(log), opensBox));
}
