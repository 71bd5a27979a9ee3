// Managers and services exist once in the program. A plain manager derives from Singleton<T>, one that lives on a scene
// object from MonoSingleton<T>; other classes can be held as Singleton<T> too. The instance is made at its first use,
// and may be of a listed subclass (SingletonDerivationHelper).
#pragma once

#include <atomic>
#include <mutex>

#include "engine/scene/Component.h"
#include "foundation/types/Describe.h"

namespace qorv {

// The hook of a freshly made instance.
class ISingletonOnCreateInstance {
  QORV_INTERFACE(ISingletonOnCreateInstance)
  virtual ~ISingletonOnCreateInstance() = default;
  virtual void OnCreateInstance() = 0;
};

// What is kept for each T, and all that needs no knowledge of T.
class SingletonState {
 public:
  explicit SingletonState(const TypeInfo& a_type) : m_type(a_type) {}

  Object* Instance();
  // None once it was destroyed, whether or not its class said so.
  Object* Held() const {
    Object* held = m_held.load(std::memory_order_acquire);
    return held && !held->Destroyed() ? held : nullptr;
  }
  // Said by the instance; and no component is made any more once the program quits.
  bool IsShuttingDown() const;
  void VerifyCreate(const Object* a_instance) const;
  void DestroyInstance(const Object* a_instance);
  void RefuseSecond() const;  // for the constructor of a plain single instance
  void OnComponentCreated(Object* a_component);

  std::atomic<bool> initialized{false};
  std::atomic<bool> initializing{false};
  std::atomic<bool> shuttingDown{false};
  std::atomic<bool> hasError{false};

 private:
  Ref<Object> CreateInstance() const;
  Ref<Object> CreateCustomSingleton(const TypeInfo& a_pType) const;
  Ref<Object> CreateMonoSingleton(const TypeInfo& a_pType) const;
  Component* FindTObjectInScene(const TypeInfo& a_pType) const;

  const TypeInfo& m_type;
  std::recursive_mutex m_lock;
  std::atomic<Object*> m_held{nullptr};
  Ref<Object> m_keeper;
};

template <class T>
class Singleton : public Object, public ISingletonOnCreateInstance {
  QORV_GENERIC(Singleton, Object, T)
  static void DescribeType(TypeBuilder<Self>& type) {
    type.Namespace("Platform.Utility");
    type.template Implements<ISingletonOnCreateInstance>();
    DescribeStatics(type);
  }

 public:
  // None while the program shuts down and after a creation that failed, unless an instance exists. Any thread.
  static T* Instance() { return static_cast<T*>(State().Instance()); }
  static bool HasInstance() { return State().Held() != nullptr; }
  static bool Initialized() { return State().initialized; }
  static bool Initializing() { return State().initializing; }
  static bool ShuttingDown() { return State().IsShuttingDown(); }
  static bool HasError() { return State().hasError; }
  static void SetHasError(bool a_hasError) { State().hasError = a_hasError; }

  static void VerifyCreate(const T* a_instance) { State().VerifyCreate(a_instance); }
  static void DestroyInstance(const T* a_instance) { State().DestroyInstance(a_instance); }
  static void OnApplicationQuit() { State().shuttingDown = true; }

  void OnCreateInstance() override {}

  static SingletonState& State() {
    static SingletonState& state = *new SingletonState(T::StaticType());
    return state;
  }
  template <class Builder>
  static void DescribeStatics(Builder& type) {
    type.Static("Instance", [] { return Value(static_cast<Object*>(Instance())); });
    type.Static("HasInstance", [] { return Value(HasInstance()); });
    type.Static("ShuttingDown", [] { return Value(ShuttingDown()); });
  }

 protected:
  Singleton() { State().RefuseSecond(); }
};

template <class T>
class MonoSingleton : public Component, public ISingletonOnCreateInstance {
  QORV_GENERIC(MonoSingleton, Component, T)
  static void DescribeType(TypeBuilder<Self>& type) {
    type.Namespace("Platform.Utility");
    type.template Implements<ISingletonOnCreateInstance>();
    Singleton<T>::DescribeStatics(type);
  }

 public:
  static T* Instance() { return Singleton<T>::Instance(); }
  static bool HasInstance() { return Singleton<T>::HasInstance(); }
  static bool ShuttingDown() { return Singleton<T>::ShuttingDown(); }
  static bool HasError() { return Singleton<T>::HasError(); }
  static void SetHasError(bool a_hasError) { Singleton<T>::SetHasError(a_hasError); }
  void VerifyCreate() { Singleton<T>::VerifyCreate(static_cast<T*>(this)); }

  virtual bool DestroyGameObjectOnQuit() const = 0;
  void OnCreateInstance() override {}

  // Subclasses that have these hooks too call these first.
  void OnCreated() override { Singleton<T>::State().OnComponentCreated(this); }
  void OnQuit() override {
    Singleton<T>::OnApplicationQuit();
    if (DestroyGameObjectOnQuit()) Destroy(&Owner());
  }
  void OnDestroyed() override { Singleton<T>::DestroyInstance(static_cast<T*>(this)); }

 protected:
  MonoSingleton() = default;
};

// Which listed subclass is made in place of a manager. The lists are text resources below "ReflectionFiles/".
class SingletonDerivationHelper {
 public:
  static const TypeInfo& FindDerivedType(const TypeInfo& a_toResolve);
  // What the two lists are made of.
  static bool IsBaseSingleton(const TypeInfo& a_filterType);
  static bool IsDerivedSingleton(const TypeInfo& a_filterType);
};

struct EngineObject_Extension {
  static void DontDestroyOnLoad(EngineObject* a_object);
  static bool CanModifyDestroyOnLoad(const EngineObject* /*a_object*/) { return true; }
};

}  // namespace qorv
