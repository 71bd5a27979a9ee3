/*
 * Keeps inactive copies of template objects for reuse, with one pool per template id.
 * GetFromPool() finds the pool or creates it with a loaded template, and ReleaseToPool() finds it
 * again through the TemplateID of the copy. A pool with no copy in use is put on the list
 * toUnload, and a delayed routine then destroys such pools and unloads unused assets. The shared
 * State has no lock, so all calls must come from one thread.
 */
#include "platform/pools/GameObjectPool.h"

#include <algorithm>
#include <map>
#include <ranges>

#include "engine/content/Content.h"
#include "engine/content/TemplateObject.h"
#include "engine/device/Device.h"
#include "foundation/collections/FindIn.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {

QORV_DESCRIBE(GameObjectPool) {}

LogSubSystem& GameObjectPool::SubSys = LogSubSystem::Create("GameObjectPool", LogLevel::All, LogLevel::Status);
GameObjectPool::AssetLoaderMethod GameObjectPool::OnLoadAsset;
std::function<void(int32_t)> GameObjectPool::OnPoolUnloaded;

namespace {

constexpr ObjectFlags c_notSaved =
    ObjectFlags::NotSavedByEditor | ObjectFlags::NotSavedInBuilds | ObjectFlags::NotUnloaded;

// The two handles tell whether the delayed unloading and the asset cleanup are already running, so
// that neither is started twice.
struct State {
  std::map<int32_t, Ref<GameObjectPool>> pools;
  std::vector<int32_t> toUnload;  // ids of idle pools, without duplicates
  RoutineHandle unload;
  RoutineHandle unloadAssets;
  Ref<SceneObject> poolItemsParent;
};

// Never deleted, so objects that are destroyed late in the program can still use it.
State& The() {
  static State& state = *new State;
  return state;
}

bool WaitsForUnload(int32_t a_tid) {
  return std::ranges::find(The().toUnload, a_tid) != The().toUnload.end();
}

bool IsInUse(int32_t a_tid) {
  const GameObjectPool* pool = GameObjectPool::GetPool(a_tid);
  return pool && pool->CountActive() > 0;
}

}  // namespace

GameObjectPool::GameObjectPool(Ref<SceneObject> a_prefab, SceneObject* a_defaultParent)
    : m_prefab(std::move(a_prefab)), m_defaultParent(a_defaultParent) {
  if (a_defaultParent) a_defaultParent->SetActive(false);
}

SceneObject* GameObjectPool::IdleParent() {
  // Identity() without a live object means that the given parent was destroyed, so the shared one
  // replaces it. If no parent was given, it stays null.
  if (m_defaultParent.Identity() && !m_defaultParent) m_defaultParent = PoolItemsParent();
  return m_defaultParent.Get();
}

SceneObject* GameObjectPool::MakeCopy() {
  SceneObject* copy = SceneObject::Clone(*m_prefab, IdleParent());
  m_instances.push_back(copy);
  // A new copy counts as in use until StoreIdle() is called for it.
  m_isIdle[copy] = false;
  return copy;
}

// Returns an inactive object without a parent, whether reused or new; the caller must activate it.
// Null means that there is no idle copy and the template is gone.
SceneObject* GameObjectPool::Get() {
  SceneObject* object = nullptr;
  while (!object && !m_stack.empty()) {
    object = m_stack.back().Get();  // null if it was destroyed outside the pool
    // Peek() still gives the key of a destroyed object, for which Get() returns null.
    m_isIdle[m_stack.back().Peek()] = false;
    m_stack.pop_back();
  }
  if (!object) {
    if (!m_prefab) return nullptr;
    object = MakeCopy();
    object->SetActive(false);
  }
  object->SetParent(nullptr, Keep::Local);
  return object;
}

void GameObjectPool::Release(SceneObject* a_object) {
  // Ignores foreign objects and ones that are already idle. Storing an object twice would hand it
  // to two users.
  if (!IsInstanceInUse(a_object)) return;
  a_object->SetActive(false);
  if (IsInstanceInUse(a_object)) StoreIdle(*a_object);  // OnDisabled may already have released it
}

// The pointer is only followed once it is found in the map, so an unknown one does no harm.
bool GameObjectPool::IsInstanceInUse(const SceneObject* a_object) const {
  const auto found = m_isIdle.find(a_object);
  return found != m_isIdle.end() && !found->second && !a_object->Destroyed();
}

void GameObjectPool::StoreIdle(SceneObject& a_object) {
  a_object.SetActive(false);
  if (a_object.Parent() != IdleParent()) a_object.SetParent(IdleParent(), Keep::Local);
  if (const SceneObject* parent = a_object.Parent()) {
    // Takes over the flags of the parent, which Clear() uses to choose how to destroy the copy.
    a_object.SetFlags(a_object.Flags() | (parent->Flags() & c_notSaved));
  }
  m_stack.push_back(&a_object);
  m_isIdle[&a_object] = true;
}

// a_count is the total to reach, not the number to add: if CountAll() is 3 and a_count is 5, two
// copies are made.
void GameObjectPool::Prefill(int32_t a_count) {
  while (m_prefab && CountAll() < a_count) StoreIdle(*MakeCopy());
}

// Destroys the copies in use as well. The records are emptied first, so a copy that is released
// while it is being destroyed is no longer known and is ignored.
void GameObjectPool::Clear() {
  m_stack.clear();
  m_isIdle.clear();
  const std::vector<Ref<SceneObject>> instances = std::exchange(m_instances, {});
  for (const Ref<SceneObject>& object : std::views::reverse(instances)) {
    if (!object) continue;
    // Destruction is only deferred while playing, and only for objects that lack at least one of
    // the three flags.
    if (Device::Facts().playing && (object->Flags() & c_notSaved) != c_notSaved) {
      Destroy(object);
    } else {
      DestroyNow(object);
    }
  }
}

SceneObject* GameObjectPool::PoolItemsParent() {
  Ref<SceneObject>& parent = The().poolItemsParent;
  // Also true after the parent was destroyed, so a new one is made when needed.
  if (!parent) {
    parent = SceneObject::New("GameObjectPool");
    parent->SetFlags(parent->Flags() | c_notSaved);
    parent->SetActive(false);
    parent->KeepAcrossScenes();
  }
  return parent.Get();
}

GameObjectPool* GameObjectPool::GetPool(int32_t a_tid) {
  return FindIn(The().pools, a_tid);
}

// A request counts as use and takes the pool off the unload list. If the template cannot be
// loaded, nothing is stored and the next call tries again.
GameObjectPool* GameObjectPool::GetOrCreatePool(int32_t a_tid) {
  if (tid::IsNull(a_tid)) return nullptr;
  GameObjectPool* pool = GetPool(a_tid);
  if (!pool) {
    const Ref<SceneObject> prefab =
        OnLoadAsset ? OnLoadAsset(a_tid) : As<SceneObject>(AssetPort::Get().LoadAsset(a_tid));
    if (!prefab) return nullptr;
    pool = (The().pools[a_tid] = New<GameObjectPool>(prefab, PoolItemsParent())).Get();
  }
  std::erase(The().toUnload, a_tid);
  // The timer is shared by all waiting pools, so it is only cancelled when none is left.
  if (The().unload.Running() && The().toUnload.empty()) {
    Runnable::Cancel("UnloadPool");
    The().unload = {};
  }
  return pool;
}

SceneObject* GameObjectPool::GetPrefabForPool(int32_t a_tid) {
  const GameObjectPool* pool = GetOrCreatePool(a_tid);
  return pool ? pool->Prefab() : nullptr;
}

SceneObject* GameObjectPool::GetFromPool(int32_t a_tid) {
  GameObjectPool* pool = GetOrCreatePool(a_tid);
  return pool ? pool->Get() : nullptr;
}

void GameObjectPool::PrefillPool(int32_t a_tid, int32_t a_count) {
  if (GameObjectPool* pool = GetOrCreatePool(a_tid)) pool->Prefill(a_count);
}

void GameObjectPool::ReleaseToPool(Component* a_component) {
  if (a_component && !a_component->Destroyed()) ReleaseToPool(&a_component->Owner());
}

void GameObjectPool::ReleaseToPool(SceneObject* a_object) {
  if (!a_object || a_object->Destroyed()) return;
  const int32_t id = TemplateID::IdOf(a_object->Get<TemplateID>());
  // The reference keeps the pool alive if a callback during Release() unloads it.
  const Ref<GameObjectPool> pool = GetPool(id);
  if (!pool) return;
  pool->Release(a_object);
  if (pool->CountActive() > 0) return;
  if (!WaitsForUnload(id)) The().toUnload.push_back(id);
  // A running timer is not restarted, so a pool that becomes idle later may be unloaded after a
  // shorter wait.
  if (!The().unload.Running() && Runnable::HasInstance()) {
    The().unload = Runnable::Run(DelayUnloadPool(), "UnloadPool");
  }
}

Routine GameObjectPool::DelayUnloadPool() {
  co_await Seconds(UNLOAD_AFTER_SECS);
  UnloadEmptyPools(false, true);
}

void GameObjectPool::UnloadEmptyPools(bool /*a_printError*/, bool a_unloadAssets) {
  std::vector<int32_t>& toUnload = The().toUnload;
  std::erase_if(toUnload, IsInUse);  // in use again
  // Also collects pools that were never released to, such as those that were only prefilled.
  for (const auto& [id, pool] : The().pools) {
    if (!IsInUse(id) && !WaitsForUnload(id)) toUnload.push_back(id);
  }
  // UnloadPool() erases from the list, so the loop needs a copy. The check in the loop skips ids
  // that OnPoolUnloaded has meanwhile requested again or unloaded.
  const std::vector<int32_t> ids = toUnload;
  for (const int32_t id : std::views::reverse(ids)) {
    if (WaitsForUnload(id)) UnloadPool(id, a_unloadAssets);
  }
}

void GameObjectPool::UnloadPool(int32_t a_tid, bool a_unloadAssets) {
  std::erase(The().toUnload, a_tid);
  // Taken out of the map before it is cleared, so code that runs during the destruction cannot
  // find the pool.
  if (const auto node = The().pools.extract(a_tid)) node.mapped()->Clear();
  if (OnPoolUnloaded) OnPoolUnloaded(a_tid);
  // Assets are only unloaded after the last waiting pool, so one pass covers them all.
  if (a_unloadAssets && The().toUnload.empty() && !The().unloadAssets.Running() && Runnable::HasInstance()) {
    The().unloadAssets = Runnable::Run(UnloadUnusedAssetsCR(), "UnloadUnusedAssets");
  }
}

Routine GameObjectPool::UnloadUnusedAssetsCR() {
  // Restores the earlier priority even if the routine is stopped before the operation is done.
  struct LowPriority {
    LoadPriority before = Content::Priority();
    LowPriority() { Content::SetPriority(LoadPriority::Low); }
    ~LowPriority() { Content::SetPriority(before); }
  } priority;
  const Ref<Operation> operation = Content::UnloadUnused();
  while (operation && !operation->Done()) co_await NextFrame();
}

void GameObjectPool::ClearAll() {
  // The map is emptied first, so callbacks during the destruction find no pools and cannot change
  // the map in this loop.
  for (const auto& [id, pool] : std::exchange(The().pools, {})) pool->Clear();
}

}  // namespace qorv
