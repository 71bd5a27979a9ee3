// Base classes for managers and services of which there is only one instance: Singleton<T> for plain classes,
// MonoSingleton<T> for components. Other classes can be used as Singleton<T>, too. The instance is created at its first
// use, and may be of a derived class (see SingletonDerivationHelper).
#pragma once

#include <atomic>
#include <mutex>

#include "engine/scene/Component.h"
#include "foundation/types/Describe.h"

namespace qorv {

// OnCreateInstance is called once, after the instance has been created.
class ISingletonOnCreateInstance {
  QORV_INTERFACE(ISingletonOnCreateInstance)
  virtual ~ISingletonOnCreateInstance() = default;
  virtual void OnCreateInstance() = 0;
};

// The state for each T, and the code that does not depend on T.
class SingletonState {
 public:
  explicit SingletonState(const TypeInfo& a_type) : m_type(a_type) {}

  Object* Instance();
  Object& Get();
  // Returns null if the instance does not exist or was destroyed, even if DestroyInstance was not called.
  Object* Held() const {
    Object* held = m_held.load(std::memory_order_acquire);
    return held && !held->Destroyed() ? held : nullptr;
  }
  // True after OnApplicationQuit. For components also while the program quits, unless an instance exists.
  bool IsShuttingDown() const;
  void VerifyCreate(const Object* a_instance) const;
  void DestroyInstance(const Object* a_instance);
  void ThrowIfExists() const;  // called by the constructor of Singleton; throws if there already is an instance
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
  // Creates the instance if necessary. Returns null if it does not exist and the program is shutting down, or an
  // earlier creation failed. Thread-safe.
  static T* Instance() { return static_cast<T*>(State().Instance()); }
  // Like Instance(), but throws instead of returning null. For code that does not run while the program is shutting
  // down.
  static T& Get() { return static_cast<T&>(State().Get()); }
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
  Singleton() { State().ThrowIfExists(); }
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
  static T& Get() { return Singleton<T>::Get(); }
  using Component::Get;
  static bool HasInstance() { return Singleton<T>::HasInstance(); }
  static bool ShuttingDown() { return Singleton<T>::ShuttingDown(); }
  static bool HasError() { return Singleton<T>::HasError(); }
  static void SetHasError(bool a_hasError) { Singleton<T>::SetHasError(a_hasError); }
  void VerifyCreate() { Singleton<T>::VerifyCreate(static_cast<T*>(this)); }

  virtual bool DestroyGameObjectOnQuit() const = 0;
  void OnCreateInstance() override {}

  // Derived classes that override these functions must call them first.
  void OnCreated() override { Singleton<T>::State().OnComponentCreated(this); }
  void OnQuit() override {
    Singleton<T>::OnApplicationQuit();
    if (DestroyGameObjectOnQuit()) Destroy(&Owner());
  }
  void OnDestroyed() override { Singleton<T>::DestroyInstance(static_cast<T*>(this)); }

 protected:
  MonoSingleton() = default;
};

// Selects the derived class to create instead of a singleton's own class. The classes are listed in the text resources
// "ReflectionFiles/BaseSingletons" and "ReflectionFiles/DerivedSingletons".
class SingletonDerivationHelper {
 public:
  static const TypeInfo& FindDerivedType(const TypeInfo& a_toResolve);
  // True for classes that the respective list may contain.
  static bool IsBaseSingleton(const TypeInfo& a_filterType);
  static bool IsDerivedSingleton(const TypeInfo& a_filterType);
};

struct EngineObject_Extension {
  static void DontDestroyOnLoad(EngineObject* a_object);
  static bool CanModifyDestroyOnLoad(const EngineObject* /*a_object*/) { return true; }
};

}  // namespace qorv
