// Base class of managers that exist once and are accessible everywhere: Lang::Instance()->init().
//
//   class Lang : public Singleton<Lang> {     // and REGISTER(Lang) in its .cpp
//     COMPONENT(Lang, Singleton<Lang>)
//
// The first access finds the instance in a loaded scene, or creates one that survives scene loads. A soft restart
// destroys it, and the next access creates a new one. While the application quits, no instance is created: handlers
// that run then must check for nullptr.
#pragma once

#include "engine/scene/component.h"

engine::Component* findOrMakeSingleton(const engine::ClassInfo& type);

template <class T>
class Singleton : public engine::Component {
 public:
  static engine::Ref<T> Instance() {
    if (!_instance) _instance = static_cast<T*>(findOrMakeSingleton(T::classInfo()));
    return _instance;
  }

 private:
  static inline engine::Ref<T> _instance;
};
