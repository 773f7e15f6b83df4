// Describes a component class: its name and base, how to make one, its fields and operations, and which handlers it
// has. COMPONENT(Name, Base) at the top of a class and REGISTER(Name) in its .cpp file register it, so that templates
// can name it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/fields.h"

namespace engine {

class Component;

struct Operation {
  std::string_view name;
  void (*call)(void* self, const Argument& argument);
};
using Operations = std::vector<Operation>;

// The handlers that a class overrides. Only these are called, and pointer events go to the nearest object with a
// matching one.
struct Handlers {
  bool frame = false;
  bool frameEnd = false;
  bool physicsStep = false;
  bool contact = false;
  bool press = false;  // pointer down or up
  bool click = false;
  bool hover = false;  // pointer enter or exit
  bool drag = false;
  bool scroll = false;

  bool pointer() const { return press || click || hover || drag || scroll; }
};

struct ClassInfo {
  std::string name;  // with its scope: "MapToolManager::AppearData"
  const ClassInfo* base = nullptr;
  Component* (*make)() = nullptr;  // nullptr for an abstract class
  const Fields& (*fields)() = nullptr;
  const Operations& (*operations)() = nullptr;
  Handlers handlers;

  bool derivesFrom(const ClassInfo& other) const {
    for (const ClassInfo* c = this; c; c = c->base)
      if (c == &other) return true;
    return false;
  }
  // These return nullptr if there is no such field or operation.
  const Field* field(std::string_view fieldName) const;
  const Operation* operation(std::string_view operationName) const;
};

// Finds a class by its name; outer scopes may be left out, and "." may replace "::". If several classes have that name,
// logs a warning and returns one of them. Returns nullptr if there is none.
const ClassInfo* findClass(std::string_view name);
std::vector<const ClassInfo*> allClasses();  // sorted by name

namespace detail {

void registerClass(const ClassInfo& info);

// Converts an argument to the type of an operation's parameter.
struct ArgumentAs {
  const Argument& argument;

  template <class T>
  operator T() const {
    if constexpr (std::is_same_v<T, Argument>) {
      return argument;
    } else if constexpr (std::is_same_v<T, std::string>) {
      return text();
    } else if constexpr (std::is_same_v<T, bool>) {
      return number() != 0;
    } else if constexpr (std::is_arithmetic_v<T>) {
      return T(number());
    } else if constexpr (std::is_enum_v<T>) {
      if (const std::string* name = std::get_if<std::string>(&argument))
        if (const std::optional<T> named = enumNamed<T>(*name)) return *named;
      return T(numberNamedIn(enumNames<T>()));
    } else {
      static_assert(IsRef<T>::value, "an operation takes nothing, a number, a text or a reference");
      const Ref<Object>* ref = std::get_if<Ref<Object>>(&argument);
      return ref ? T(dynamic_cast<typename IsRef<T>::Target*>(ref->get())) : T();
    }
  }

  double number() const;
  std::int64_t numberNamedIn(const std::vector<EnumName>& names) const;  // throws if no name has that value
  std::string text() const;
};

// Calls an operation, wrapped in the generic lambda `call`, with or without `argument`, as its signature allows. With a
// default parameter, an empty argument is left out.
template <class Call>
void callWith(const Call& call, const Argument& argument) {
  if constexpr (!std::is_invocable_v<Call, ArgumentAs>) {
    call();
  } else if constexpr (std::is_invocable_v<Call>) {
    if (argument.index() == 0) return (void)call();
    call(ArgumentAs{argument});
  } else {
    call(ArgumentAs{argument});
  }
}

// Whether a class has its own FIELDS or OPERATIONS, not only those of its base.
template <class Class>
constexpr bool ownFields() {
  if constexpr (!requires { typename Class::FieldsMark_; })
    return false;
  else if constexpr (!requires { typename Class::Super::FieldsMark_; })
    return true;
  else
    return !std::is_same_v<typename Class::FieldsMark_, typename Class::Super::FieldsMark_>;
}
template <class Class>
constexpr bool ownOperations() {
  if constexpr (!requires { typename Class::OperationsMark_; })
    return false;
  else if constexpr (!requires { typename Class::Super::OperationsMark_; })
    return true;
  else
    return !std::is_same_v<typename Class::OperationsMark_, typename Class::Super::OperationsMark_>;
}

// Collects the fields and operations of all classes from the base down to Class, as members of T.
template <class Class, class T>
void collect(Fields& fields, Operations& operations) {
  if constexpr (!std::is_same_v<Class, Component>) {
    collect<typename Class::Super, T>(fields, operations);
    if constexpr (ownFields<Class>()) Class::template listFields<T>(fields);
    if constexpr (ownOperations<Class>()) Class::template listOperations<T>(operations);
  }
}

template <class T>
struct Members {
  Fields fields;
  Operations operations;

  static const Members& get() {
    static const Members members = [] {
      Members list;
      collect<T, T>(list.fields, list.operations);
      return list;
    }();
    return members;
  }
};

template <class T>
ClassInfo describe(const Handlers& handlers) {
  ClassInfo info;
  info.name = typeName(typeid(T));
  if constexpr (!std::is_same_v<T, Component>) info.base = &T::Super::classInfo();
  if constexpr (std::is_default_constructible_v<T>) info.make = []() -> Component* { return new T; };
  info.fields = []() -> const Fields& { return Members<T>::get().fields; };
  info.operations = []() -> const Operations& { return Members<T>::get().operations; };
  info.handlers = handlers;
  return info;
}

struct Registration {
  explicit Registration(const ClassInfo& (*info)()) { registerClass(info()); }
};

}  // namespace detail

}  // namespace engine

// First line of every component class, together with REGISTER(Name) in its .cpp file. The members that follow are
// public.
#define COMPONENT(Name, Base)                  \
 public:                                       \
  using Self = Name;                           \
  using Super = Base;                          \
  static const engine::ClassInfo& classInfo(); \
  void* self() override;

#define REGISTER(Name)                                                                           \
  const engine::ClassInfo& Name::classInfo() {                                                   \
    static const engine::ClassInfo info = engine::detail::describe<Name>(ENGINE_HANDLERS(Name)); \
    return info;                                                                                 \
  }                                                                                              \
  void* Name::self() { return this; }                                                            \
  static const engine::detail::Registration ENGINE_JOIN(registration, __COUNTER__)(&Name::classInfo);

// COMPONENT and REGISTER in one, for a class that is defined in a .cpp file.
#define LOCAL_COMPONENT(Name, Base)                                                              \
 public:                                                                                         \
  using Self = Name;                                                                             \
  using Super = Base;                                                                            \
  static const engine::ClassInfo& classInfo() {                                                  \
    static const engine::ClassInfo info = engine::detail::describe<Name>(ENGINE_HANDLERS(Name)); \
    return info;                                                                                 \
  }                                                                                              \
  void* self() override { return this; }                                                         \
  inline static const engine::detail::Registration registration_{&classInfo};

#define ENGINE_HAS(Name, handler) !std::is_same_v<decltype(&Name::handler), decltype(&engine::Component::handler)>
#define ENGINE_HANDLERS(Name)                                                                \
  {ENGINE_HAS(Name, onFrame),                                                                \
   ENGINE_HAS(Name, onFrameEnd),                                                             \
   ENGINE_HAS(Name, onPhysicsStep),                                                          \
   ENGINE_HAS(Name, onContact),                                                              \
   ENGINE_HAS(Name, onPointerDown) || ENGINE_HAS(Name, onPointerUp),                         \
   ENGINE_HAS(Name, onPointerClick),                                                         \
   ENGINE_HAS(Name, onPointerEnter) || ENGINE_HAS(Name, onPointerExit),                      \
   ENGINE_HAS(Name, onDragBegin) || ENGINE_HAS(Name, onDrag) || ENGINE_HAS(Name, onDragEnd), \
   ENGINE_HAS(Name, onScroll)}

#define ENGINE_OPERATION(member, key)                                                                                \
  list_.push_back(                                                                                                   \
      {key, [](void* self_, const engine::Argument& argument_) {                                                     \
         auto& target_ = *static_cast<Self_*>(self_);                                                                \
         engine::detail::callWith(                                                                                   \
             [&target_](auto&&... with_) -> decltype(target_.member(with_...)) { return target_.member(with_...); }, \
             argument_);                                                                                             \
       }});

// Lists the operations that controls and clips can call by their names.
#define OPERATIONS(...)                                   \
  struct OperationsMark_ {};                              \
  template <class Self_>                                  \
  static void listOperations(engine::Operations& list_) { \
    ENGINE_EACH(ENGINE_OPERATION, __VA_ARGS__)            \
  }
