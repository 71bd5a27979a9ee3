/*
 * Creates, checks and gives up the one instance that each singleton type may have. Instance()
 * returns the held object without locking; if there is none, it takes the lock, has
 * CreateInstance() build one and publishes it in m_held. FindDerivedType() first chooses the class
 * to build from two text lists. Components that a scene creates report in through
 * OnComponentCreated(), which adopts the first and rejects others. DestroyInstance() resets the
 * state so that a later Instance() can create a new object.
 */
#include "platform/instances/Singleton.h"

#include <map>
#include <memory>

#include "engine/frame/FrameLoop.h"
#include "engine/frame/MainThread.h"
#include "engine/scene/Scenes.h"
#include "foundation/Errors.h"
#include "foundation/json/JsonMarks.h"
#include "platform/instances/ReflectionFile.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(ISingletonOnCreateInstance) {
  type.With(New<JsonCreation>(false));  // JSON must not create a second instance
}

Object* SingletonState::Instance() {
  if (Object* held = Held()) return held;
  // The mutex is recursive, so a call made while the same thread creates the instance gets through
  // and hits the check of initializing instead of deadlocking. Other threads wait here and then
  // find the finished instance in the second look.
  std::lock_guard guard(m_lock);
  if (Object* held = Held()) return held;
  if (initializing) {
    throw std::logic_error("Singleton -- Making an Instance call of Type<" + m_type.FullName() +
                           "> while Initializing the singleton GameObject.");
  }
  if (m_held) DestroyInstance(m_held);  // it was destroyed without a call of DestroyInstance
  // hasError stays set after a failure, so later calls return null instead of trying again, until
  // SetHasError(false) is called.
  if (initialized || hasError || IsShuttingDown()) return nullptr;

  // Clears the flag on every way out, including an exception. While it is set,
  // OnComponentCreated() ignores the component being built.
  struct Creating {
    explicit Creating(std::atomic<bool>& a_flag) : flag(a_flag) { flag = true; }
    ~Creating() { flag = false; }
    std::atomic<bool>& flag;
  } creating(initializing);
  try {
    m_keeper = CreateInstance();
  } catch (...) {
    hasError = true;
    throw;
  }
  initialized = true;
  // Published last. The release store pairs with the acquire load in Held(), so a thread that sees
  // the pointer without the lock also sees the finished object.
  m_held.store(m_keeper.Peek(), std::memory_order_release);
  return m_keeper.Peek();
}

Object& SingletonState::Get() {
  if (Object* instance = Instance()) return *instance;
  const char* reason = hasError ? "its creation has failed" : "the program is shutting down";
  throw MissingObject("Singleton -- There is no " + m_type.FullName() + ", because " + reason + ".");
}

// Instance() asks Held() before this, so an existing instance stays reachable during shutdown.
bool SingletonState::IsShuttingDown() const {
  return shuttingDown || (!Held() && m_type.Is(Component::StaticType()) && FrameLoop::Quitting());
}

Ref<Object> SingletonState::CreateInstance() const {
  const TypeInfo& pType = SingletonDerivationHelper::FindDerivedType(m_type);
  Ref<Object> instance;
  if (pType.Is(Component::StaticType())) {
    instance = CreateMonoSingleton(pType);
  } else {
    instance = CreateCustomSingleton(pType);
    if (!instance) instance = pType.Create();
    if (!instance) throw WrongType("Singleton -- Cannot create " + pType.FullName() + ".");
  }
  // m_held is not set yet, so a hook that calls Instance() on this thread gets the exception for
  // initializing.
  if (auto* hook = dynamic_cast<ISingletonOnCreateInstance*>(instance.Get())) hook->OnCreateInstance();
  return instance;
}

// Uses a static CreateSingleton method without parameters if the class has one. Null means that
// the caller must create the object itself.
Ref<Object> SingletonState::CreateCustomSingleton(const TypeInfo& a_pType) const {
  const MethodInfo* create = a_pType.FindMethod("CreateSingleton", {});
  if (!create || !create->IsStatic()) return nullptr;
  Ref<Object> instance = create->Call(nullptr).GetObject();
  // Checked against m_type, not a_pType: the factory may return another subclass, but
  // Singleton<T>::Instance() casts the result to T without a check.
  if (instance && !instance->Type().Is(m_type)) ThrowWrongType(m_type, instance.Get());
  return instance;
}

Ref<Object> SingletonState::CreateMonoSingleton(const TypeInfo& a_pType) const {
  // A component already in the scene is used as it stands; the flags and the keeping across scenes
  // below apply only to one created here.
  if (Component* found = FindTObjectInScene(a_pType)) return found;
  Ref<Component> component = As<Component>(CreateCustomSingleton(a_pType));
  if (!component) component = SceneObject::New("_" + m_type.Name())->Add(a_pType);
  SceneObject& object = component->Owner();
  object.SetFlags(object.Flags() | ObjectFlags::Hidden | ObjectFlags::Locked | ObjectFlags::NotSavedByEditor |
                  ObjectFlags::NotSavedInBuilds | ObjectFlags::NotUnloaded);
  EngineObject_Extension::DontDestroyOnLoad(&object);
  return component;
}

Component* SingletonState::FindTObjectInScene(const TypeInfo& a_pType) const {
  const std::vector<Component*> found = Scenes::All(a_pType);
  // An object with the singleton's name but without its component would sit beside the new one
  // that CreateMonoSingleton() makes under that name, so it is destroyed at once.
  if (SceneObject* shell = Scenes::Find("_" + m_type.Name()); shell && !shell->Get(a_pType)) DestroyNow(shell);
  if (found.size() < 2) return found.empty() ? nullptr : found.front();
  std::string message = "Singleton -- Multiple Singleton Objects Error! " + std::to_string(found.size()) +
                        " objects of type " + m_type.FullName() + " found loaded.\n";
  for (const Component* component : found) {
    message += component->ToText() + " instanceID= " + std::to_string(component->Id()) + "\n";
  }
  throw std::logic_error(message);
}

void SingletonState::VerifyCreate(const Object* a_instance) const {
  const Object* held = Held();
  // Without the test of held, a null argument would match a missing instance and pass.
  if (held && held == a_instance) return;
  const std::string start = "Singleton -- Error Verifying Instance of " + m_type.FullName() + ". Instance ";
  if (!held) throw std::logic_error(start + "value is null.");
  throw std::logic_error(start + "of static [" + held->ToText() + "] is not the same as this instance [" +
                         (a_instance ? a_instance->ToText() : "") + "].");
}

void SingletonState::DestroyInstance(const Object* a_instance) {
  // Compares with m_held rather than Held(), because Instance() passes an object that is already
  // destroyed. A call for another object, such as a rejected second component, changes nothing.
  if (!a_instance || m_held != a_instance) return;
  m_held = nullptr;
  initialized = false;
  initializing = false;
  // DestroyInstance may have been called by a method of the instance, so the instance is deleted in the next frame.
  MainThread::Post([instance = std::exchange(m_keeper, nullptr)] {});
}

// Passes while Instance() runs the constructor, since m_held is only set afterwards.
void SingletonState::ThrowIfExists() const {
  if (Held()) throw std::logic_error("Singleton -- Attempting to create multiple instances of " + m_type.FullName());
}

void SingletonState::OnComponentCreated(Object* a_component) {
  if (initializing) return;  // Instance() is creating this component
  if (!Held()) Instance();   // finds this component in the scene
  // Throws if another component is already the instance, or if Instance() returned null.
  VerifyCreate(a_component);
}

// Every T gives its own type, so the bases are recognized by generic name and namespace.
static bool IsSingletonBase(const TypeInfo* a_type) {
  return a_type && (a_type->Generic() == "Singleton" || a_type->Generic() == "MonoSingleton") &&
         a_type->Namespace() == "Platform.Utility";
}

// True for the first class above the singleton bases or the first to implement the hook. With A :
// Singleton<A> and B : A, A is a base singleton and B a derived one.
bool SingletonDerivationHelper::IsBaseSingleton(const TypeInfo& a_filterType) {
  if (IsSingletonBase(&a_filterType)) return false;
  const TypeInfo* base = a_filterType.Base();
  if (IsSingletonBase(base)) return true;
  const TypeInfo& hook = TypeOf<ISingletonOnCreateInstance>();
  return a_filterType.Implements(hook) && !(base && base->Implements(hook));
}

bool SingletonDerivationHelper::IsDerivedSingleton(const TypeInfo& a_filterType) {
  if (IsSingletonBase(&a_filterType) || IsBaseSingleton(a_filterType)) return false;
  for (const TypeInfo* type = &a_filterType; type; type = type->Base()) {
    if (IsSingletonBase(type)) return true;
  }
  return a_filterType.Implements(TypeOf<ISingletonOnCreateInstance>());
}

const TypeInfo& SingletonDerivationHelper::FindDerivedType(const TypeInfo& a_toResolve) {
  using Overrides = std::map<const TypeInfo*, const TypeInfo*>;
  // Only assigned once it is complete. If building it throws, the next call tries again.
  static const Overrides& overrides = []() -> const Overrides& {
    MainThread::AssertCurrent();  // reads content, so the first instance must be created on the main thread
    auto built = std::make_unique<Overrides>();
    const std::vector<const TypeInfo*> derivedTypes =
        ReflectionFile::LoadTypes("DerivedSingletons", IsDerivedSingleton);
    for (const TypeInfo* base : ReflectionFile::LoadTypes("BaseSingletons", IsBaseSingleton)) {
      const TypeInfo* best = nullptr;
      for (const TypeInfo* derived : derivedTypes) {
        // Keeps the most derived candidate. For base A with B : A and C : B, C wins in either
        // order of the list; of two unrelated subclasses the first one listed stays. Is() also
        // holds for the type itself, hence the comparisons.
        if (derived != base && derived->Is(*base) && (!best || (derived != best && derived->Is(*best)))) best = derived;
      }
      if (best && !built->emplace(base, best).second) {
        throw std::logic_error("Singleton -- " + base->FullName() + " is listed twice.");
      }
    }
    // Never freed, so the map can be used however late an instance is requested.
    return *built.release();
  }();
  auto found = overrides.find(&a_toResolve);
  return found == overrides.end() ? a_toResolve : *found->second;
}

// Keeping works on whole scene objects, so a component keeps its owner.
void EngineObject_Extension::DontDestroyOnLoad(EngineObject* a_object) {
  if (auto* object = As<SceneObject>(a_object)) {
    object->KeepAcrossScenes();
  } else if (auto* component = As<Component>(a_object)) {
    component->Owner().KeepAcrossScenes();
  }
}

}  // namespace qorv
