#include "engine/scene/EngineObject.h"

#include <mutex>

#include "engine/scene/SceneTree.h"
#include "engine/scene/Scenes.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EngineObject) {
  type.Namespace("Engine");
  type.With(New<JsonCreation>(false));  // JSON data cannot create engine objects; DataAsset overrides this
}

QORV_DESCRIBE_ENUM(ObjectFlags) {
  QORV_MEMBERS(ObjectFlags, None, Hidden, Locked, NotSavedByEditor, NotSavedInBuilds, NotUnloaded);
}

class EngineObject::Lifetime final : public Object {
 public:
  static constexpr bool c_isEverDestroyed = true;

  void End() { MarkDestroyed(); }
};

namespace {

// All existing objects that are not destroyed. Guarded by a mutex, since assets may be created on other threads.
struct LoadedObjects {
  std::mutex lock;
  std::vector<EngineObject*> objects;
  uint32_t lastId = 0;
};

LoadedObjects& AllLoaded() {
  static LoadedObjects& loaded = *new LoadedObjects;
  return loaded;
}

}  // namespace

EngineObject::EngineObject() {
  LoadedObjects& loaded = AllLoaded();
  std::lock_guard guard(loaded.lock);
  m_id = ++loaded.lastId;
  m_place = loaded.objects.size();
  loaded.objects.push_back(this);
}

EngineObject::~EngineObject() {
  if (!Destroyed()) MarkDestroyed();
  if (m_life) m_life->DropReference();
}

void EngineObject::MarkDestroyed() {
  Object::MarkDestroyed();
  LoadedObjects& loaded = AllLoaded();
  std::lock_guard guard(loaded.lock);
  if (m_life) m_life->End();
  loaded.objects[m_place] = loaded.objects.back();
  loaded.objects[m_place]->m_place = m_place;
  loaded.objects.pop_back();
}

Ref<Object> EngineObject::LifetimeToken() const {
  std::lock_guard guard(AllLoaded().lock);
  if (!m_life) {
    m_life = new Lifetime;
    if (Destroyed()) m_life->End();
  }
  return m_life;
}

std::string EngineObject::ToString() const {
  return Name() + "[" + std::to_string(m_id) + "]";
}

size_t EngineObject::MemoryUsed() const {
  return Type().Values().size;
}

void Destroy(EngineObject* a_object) {
  if (a_object) SceneTree::DestroyLater(*a_object);
}
void Destroy(EngineObject* a_object, float a_seconds) {
  if (a_object) SceneTree::DestroyAfter(*a_object, a_seconds);
}
void DestroyNow(EngineObject* a_object) {
  if (a_object) SceneTree::DestroyNow(*a_object);
}

std::vector<Scenes::Count> Scenes::CountObjects() {
  std::map<std::string_view, Count> byType;
  LoadedObjects& loaded = AllLoaded();
  std::lock_guard guard(loaded.lock);
  for (const EngineObject* object : loaded.objects) {
    const TypeInfo& type = object->Type();
    Count& count = byType.try_emplace(type.FullName(), Count{&type, 0, 0}).first->second;
    ++count.number;
    count.bytes += object->MemoryUsed();
  }
  std::vector<Count> result;
  for (const auto& [name, count] : byType) result.push_back(count);
  return result;
}

}  // namespace qorv
