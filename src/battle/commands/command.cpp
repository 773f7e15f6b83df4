#include "battle/commands/command.h"

using namespace engine;

namespace {

std::shared_ptr<ICommand> installed;  // none before the first battle

}  // namespace

void Command::setCommand(std::shared_ptr<ICommand> sink) { installed = std::move(sink); }

void Command::send(KIND kind, const GameObject& go, Type command, const CommandParameters& p) {
  // A handler may install another sink.
  if (const std::shared_ptr<ICommand> sink = installed) sink->send(kind, go, command, p);
}

void Command::close() {
  if (installed) installed->close();
}

void Command::resetGamePlay() {
  if (installed) installed->reset();
}
