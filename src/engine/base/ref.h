// Checked references. A Ref<T> is the only way to keep an object, a component or an asset: it becomes null as soon as
// its target is destroyed. Raw pointers and references must not outlive a call. For plain records with several owners,
// such as a hero or the row of a table, use SharedRef<T>.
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

// Base class of everything that a Ref can refer to.
class Object {
 public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  // False once destroyed; the memory is only freed at the end of the frame.
  bool alive() const { return slot_ != 0; }
  std::uint32_t slot() const { return slot_; }

 protected:
  // Makes every Ref to this object null.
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
extern Slot* slots;  // slot 0 belongs to null references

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

  // Returns nullptr if the target is destroyed.
  T* get() const {
    const detail::Slot& s = detail::slots[slot_];
    return s.generation == generation_ ? static_cast<T*>(s.object) : nullptr;
  }
  explicit operator bool() const { return detail::slots[slot_].generation == generation_ && slot_ != 0; }
  // Throws NoneError if null. That ends only the running event handler; the frame goes on.
  T* operator->() const {
    if (T* object = get()) return object;
    detail::throwNone(typeid(T));
  }
  T& operator*() const { return *operator->(); }

  std::uint32_t slot() const { return slot_; }
  std::uint32_t generation() const { return generation_; }

  // Null references are equal, whatever they referred to before.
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

// Casts to another type; null if the target isn't of that type.
template <class T, class U>
Ref<T> as(const Ref<U>& ref) {
  return Ref<T>(dynamic_cast<T*>(ref.get()));
}

// A std::shared_ptr whose `->` throws if it is null, as that of a Ref does.
template <class T>
class SharedRef : public std::shared_ptr<T> {
  using Pointer = std::shared_ptr<T>;

 public:
  using Pointer::Pointer;
  SharedRef(Pointer pointer) : Pointer(std::move(pointer)) {}

  T* operator->() const {
    if (T* const thing = this->get()) return thing;
    detail::throwNone(typeid(T*));  // T* because T may be an incomplete type here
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
