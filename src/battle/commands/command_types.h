// What each type of command looks like and who carries it out.
#pragma once

#include <optional>
#include <string_view>

#include "battle/commands/command.h"
#include "core/base/game_object.h"

struct CommandPacket;

struct CommandType {
  // A letter for each parameter, as the command's record has them.
  enum Shape : char {
    Unit = 'u',  // a command id
    Int = 'i',
    Float = 'f',
    Bool = 'b',
    Name = 'n',  // a text without commas
    Rest = '*',  // a text that may hold commas, or be missing
  };
  struct Handler {
    void (*run)(const GameObject& target, const CommandParameters& p);  // none: only logged
    bool isOfTarget;                                                    // otherwise the target doesn't matter
  };

  static const CommandType* of(int number);  // none for a number without a type

  Shape shapeOf(int parameter) const;
  // The values of a line that came from outside. None unless they are as many and of the kind as this type takes.
  std::optional<CommandParameters> read(const CommandPacket& packet) const;

  Command::Type number;
  std::string_view shape;
  Handler handler{};
  Command::KIND kind = Command::GAME_PLAY;
};
