// Checked references. A Ref<T> is the only way to keep an object, a component or an asset: it reads as none as soon
// as the thing is destroyed. Raw pointers and references live only within one call. Plain records that several keep,
// such as a hero or the row of a table, are led to by a SharedRef<T>.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeinfo>

namespace engine {

// The base of everything that a Ref can lead to.
class Object {
 public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  // False from the moment of destruction; the memory lives on to the end of the frame.
  bool alive() const { return slot_ != 0; }
  std::uint32_t slot() const { return slot_; }

 protected:
  // Every Ref to this reads as none from now on.
  void expire();

 private:
  std::uint32_t slot_;
};

struct NoneError : std::logic_error {
  using std::logic_error::logic_error;
};

namespace detail {

struct Slot {
  Object* object;
  std::uint32_t generation;
};
extern Slot* slots;  // slot 0 is none

std::string typeName(const std::type_info& type);
[[noreturn]] void throwNone(const std::type_info& type);

}  // namespace detail

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) {
    if (object) set(*object);
  }
  Ref(T& object) { set(object); }
  template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
  Ref(const Ref<U>& other) : slot_(other.slot()), generation_(other.generation()) {}

  // None when the thing is gone.
  T* get() const {
    const detail::Slot& s = detail::slots[slot_];
    return s.generation == generation_ ? static_cast<T*>(s.object) : nullptr;
  }
  explicit operator bool() const { return detail::slots[slot_].generation == generation_ && slot_ != 0; }
  // Using none throws: the caller's handler ends there, the frame goes on.
  T* operator->() const {
    if (T* object = get()) return object;
    detail::throwNone(typeid(T));
  }
  T& operator*() const { return *operator->(); }

  std::uint32_t slot() const { return slot_; }
  std::uint32_t generation() const { return generation_; }

  // Two that are none are equal, whatever they once led to.
  template <class U>
  friend bool operator==(const Ref& a, const Ref<U>& b) {
    return a ? a.slot_ == b.slot() && a.generation_ == b.generation() : !b;
  }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

 private:
  void set(const Object& object) {
    slot_ = object.slot();
    generation_ = detail::slots[slot_].generation;
  }

  std::uint32_t slot_ = 0;
  std::uint32_t generation_ = 0;
};

// The referred thing as another type, or none when it isn't one.
template <class T, class U>
Ref<T> as(const Ref<U>& ref) {
  return Ref<T>(dynamic_cast<T*>(ref.get()));
}

// A std::shared_ptr whose `->` throws when there is none, as that of a Ref does.
template <class T>
class SharedRef : public std::shared_ptr<T> {
  using Pointer = std::shared_ptr<T>;

 public:
  using Pointer::Pointer;
  SharedRef(Pointer pointer) : Pointer(std::move(pointer)) {}

  T* operator->() const {
    if (T* const thing = this->get()) return thing;
    detail::throwNone(typeid(T*));  // T itself may only be declared
  }
  T& operator*() const { return *operator->(); }
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
  std::size_t operator()(const engine::Ref<T>& ref) const noexcept {
    return ref ? std::size_t(ref.slot()) << 32 | ref.generation() : 0;
  }
};
