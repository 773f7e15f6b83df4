#include "battle/commands/command.h"

using namespace engine;

namespace {

std::shared_ptr<ICommand> installed;  // nullptr before the first battle

}  // namespace

void Command::setCommand(std::shared_ptr<ICommand> sink) { installed = std::move(sink); }

void Command::send(KIND kind, const GameObject& go, Type command, const CommandParameters& p) {
  // The copy keeps the sink alive, because a handler may install another one.
  if (const std::shared_ptr<ICommand> sink = installed) sink->send(kind, go, command, p);
}

void Command::close() {
  if (installed) installed->close();
}

void Command::resetGamePlay() {
  if (installed) installed->reset();
}
