// What scene objects, components and assets have in common: an id of their own, a name, flags, and an end that comes
// before their memory is freed. See Ref.h for what references read afterwards.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

// Stored and or-ed together; only NotUnloaded has an effect, on Content::UnloadUnused.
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

  // Never reused in a run; still readable after the end.
  uint32_t Id() const { return m_id; }

  // A component's name is that of its scene object.
  virtual const std::string& Name() const { return m_name; }
  virtual void SetName(std::string a_name) { m_name = std::move(a_name); }

  ObjectFlags Flags() const { return m_flags; }
  void SetFlags(ObjectFlags a_flags) { m_flags = a_flags; }

  std::string ToString() const override;  // "name[id]"

  // What the census counts for it. Assets that keep more than their own fields say so.
  virtual size_t MemoryUsed() const;

  // Reads as none once this one is destroyed or freed.
  Ref<Object> Life() const override;

  // Destroy() was called; it ends with the next sweep.
  bool Doomed() const { return m_isDoomed; }

 protected:
  EngineObject();
  ~EngineObject() override;

  // References to it read as none from here on.
  void MarkDestroyed();

  uint32_t m_id;
  ObjectFlags m_flags = ObjectFlags::None;
  std::string m_name;

 private:
  friend class SceneTree;
  friend class Scenes;
  class Lifetime;

  mutable Lifetime* m_life = nullptr;  // made when somebody asks for it
  size_t m_place = 0;                  // among all that are loaded
  bool m_isDoomed = false;
};

// At the next sweep of the frame; until then the thing is whole. None and what is doomed already are ignored.
// Assets are destroyed at once by Content::Unload instead.
void Destroy(EngineObject* a_object);
void Destroy(EngineObject* a_object, float a_seconds);  // on the game clock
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
