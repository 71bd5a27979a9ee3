#include "foundation/Object.h"

#include <mutex>
#include <unordered_map>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

namespace {

// WeakCells by their target. Few objects ever have one, so a single lock is enough.
struct Watched {
  std::mutex lock;
  std::unordered_map<const Object*, std::vector<WeakCell*>> cells;
};

Watched& AllWatched() {
  static Watched& watched = *new Watched;
  return watched;
}

}  // namespace

Object::~Object() {
  if (!m_watched.load(std::memory_order_relaxed)) return;
  Watched& watched = AllWatched();
  std::lock_guard guard(watched.lock);
  auto found = watched.cells.find(this);
  if (found == watched.cells.end()) return;
  for (WeakCell* cell : found->second) cell->m_target = nullptr;
  watched.cells.erase(found);
}

Ref<Object> Object::LifetimeToken() const {
  return const_cast<Object*>(this);
}

void Object::Free() const noexcept {
  delete this;
}

WeakCell::WeakCell(const Object* a_target) : m_target(a_target) {
  if (!a_target) return;
  Watched& watched = AllWatched();
  std::lock_guard guard(watched.lock);
  a_target->m_watched.store(true, std::memory_order_relaxed);
  watched.cells[a_target].push_back(this);
}

WeakCell::~WeakCell() {
  Watched& watched = AllWatched();
  std::lock_guard guard(watched.lock);
  if (!m_target) return;
  auto found = watched.cells.find(m_target);
  std::erase(found->second, this);
  if (found->second.empty()) watched.cells.erase(found);
}

Object* WeakCell::Lock() const {
  std::lock_guard guard(AllWatched().lock);
  if (!m_target) return nullptr;
  // Another thread may be dropping the last reference right now: a count of 0 must never rise again.
  uint32_t count = m_target->m_references.load(std::memory_order_relaxed);
  while (count != 0) {
    if (m_target->m_references.compare_exchange_weak(count, count + 1, std::memory_order_acq_rel)) {
      return const_cast<Object*>(m_target);
    }
  }
  return nullptr;
}

}  // namespace qorv
