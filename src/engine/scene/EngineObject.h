// Base class of scene objects, components and assets. Each has a unique id, a name and flags. Destroying an object does
// not free its memory while it is referenced. Ref.h describes how references to destroyed objects behave.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

// NotUnloaded affects Content::UnloadUnused. GameObjectPool::Clear reads the flags for saving. The others are only
// stored.
enum class ObjectFlags : uint32_t {
  None = 0,
  Hidden = 1,
  Locked = 2,
  NotSavedByEditor = 4,
  NotSavedInBuilds = 8,
  NotUnloaded = 16,
};
constexpr ObjectFlags operator|(ObjectFlags a, ObjectFlags b) {
  return ObjectFlags(uint32_t(a) | uint32_t(b));
}
constexpr ObjectFlags operator&(ObjectFlags a, ObjectFlags b) {
  return ObjectFlags(uint32_t(a) & uint32_t(b));
}

class EngineObject : public Object {
  QORV_TYPE(EngineObject, Object)
 public:
  static constexpr bool c_isEverDestroyed = true;

  // Unique while the program runs. Still available after the object is destroyed.
  uint32_t Id() const { return m_id; }

  // A component has the name of its scene object.
  virtual const std::string& Name() const { return m_name; }
  virtual void SetName(std::string a_name) { m_name = std::move(a_name); }

  ObjectFlags Flags() const { return m_flags; }
  void SetFlags(ObjectFlags a_flags) { m_flags = a_flags; }

  std::string ToString() const override;  // "name[id]"

  // Bytes that Scenes::CountObjects counts for this object. Assets with additional data override this.
  virtual size_t MemoryUsed() const;

  // Returns a reference that becomes null when this object is destroyed or freed.
  Ref<Object> LifetimeToken() const override;

  // True after Destroy was called. For a delayed call, true after the delay.
  bool WillBeDestroyed() const { return m_willBeDestroyed; }

 protected:
  EngineObject();
  ~EngineObject() override;

  // After this call, references to this object are null.
  void MarkDestroyed();

  uint32_t m_id;
  ObjectFlags m_flags = ObjectFlags::None;
  std::string m_name;

 private:
  friend class SceneTree;
  friend class Scenes;
  class Lifetime;

  mutable Lifetime* m_life = nullptr;  // created by the first call of LifetimeToken
  size_t m_place = 0;                  // index in the list of all objects
  bool m_willBeDestroyed = false;
};

// Destroys the object at the end of the frame (docs/frame.md). Until then, it works as before. Ignores null
// and repeated calls. To destroy assets, use Content::Unload.
void Destroy(EngineObject* a_object);
void Destroy(EngineObject* a_object, float a_seconds);  // after a_seconds of game time
void DestroyNow(EngineObject* a_object);
template <class T>
void Destroy(const Ref<T>& a_object) {
  Destroy(a_object.Get());
}
template <class T>
void DestroyNow(const Ref<T>& a_object) {
  DestroyNow(a_object.Get());
}

}  // namespace qorv
