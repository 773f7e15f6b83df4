/*
 * Keeps the table of slots by which references find objects. An object takes a slot when
 * constructed; `expire` empties it and raises its generation, so that a later object in the same
 * slot can be told from the earlier one.
 */
#include "engine/base/ref.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <vector>

namespace engine {

namespace detail {

namespace {

Slot noneSlot[1] = {{nullptr, 0}};

struct SlotTable {
  // Slot 0 stays empty for good, so 0 can mean "no slot", and the first object gets 1.
  std::vector<Slot> slots{{nullptr, 0}};
  std::vector<std::uint32_t> free;
};

// Never destroyed, because static references are read until the process ends.
SlotTable& table() {
  static SlotTable& instance = *new SlotTable;
  return instance;
}

}  // namespace

Slot* slots = noneSlot;

std::string typeName(const std::type_info& type) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                         &std::free);
  return name ? name.get() : type.name();
}

void throwNone(const std::type_info& type) {
  std::string name = typeName(type);
  // The order matters: "Unit const*" loses "*" first, then " const".
  for (const std::string_view end : {"*", " const"})
    if (name.ends_with(end)) name.resize(name.size() - end.size());
  throw NoneError("used a reference to a " + name + " that is gone");
}

}  // namespace detail

Object::Object() {
  auto& [slots, free] = detail::table();
  if (free.empty()) {
    slot_ = std::uint32_t(slots.size());
    slots.push_back({this, 1});
    // push_back may have moved the array, so the shared pointer is renewed.
    detail::slots = slots.data();
    return;
  }
  slot_ = free.back();
  free.pop_back();
  slots[slot_].object = this;
}

Object::~Object() { expire(); }

void Object::expire() {
  // Lets the destructor run after an earlier `expire` without freeing the slot twice.
  if (slot_ == 0) return;
  auto& [slots, free] = detail::table();
  slots[slot_].object = nullptr;
  ++slots[slot_].generation;
  free.push_back(slot_);
  slot_ = 0;
}

}  // namespace engine
