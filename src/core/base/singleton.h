// A manager that exists once and is reached from anywhere: Lang::Instance()->init().
//
//   class Lang : public Singleton<Lang> {     // and REGISTER(Lang) in its .cpp
//     COMPONENT(Lang, Singleton<Lang>)
//
// The first access takes the one that a loaded scene holds, or makes one that survives scene loads until the soft
// restart; the next access then makes a new one. While the application ends none is made any more: handlers that run
// then test for none.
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
