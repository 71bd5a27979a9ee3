#include "simulation/units/UnitInstancePool.h"

#include <deque>
#include <mutex>
#include <vector>

#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

namespace {

template <class T>
struct Pool {
  std::vector<Ref<T>> ready;  // the last one is taken first
  std::deque<Ref<T>> used;    // the oldest one is first

  void Fill(int32_t a_count) {
    while (static_cast<int32_t>(ready.size()) < a_count) ready.push_back(New<T>());
  }
  Ref<T> Pop() {
    Ref<T> popped;
    if (!ready.empty()) {
      popped = std::move(ready.back());
      ready.pop_back();
    } else {
      // Keep the size of the pool: drop the oldest object in use. It stays alive while it is referenced.
      popped = New<T>();
      if (!used.empty()) used.pop_front();
    }
    used.push_back(popped);
    return popped;
  }
  void RecycleAll() {
    for (Ref<T>& object : used) {
      object->Reset();
      ready.push_back(std::move(object));
    }
    used.clear();
  }
};

Pool<UnitInstance> s_units;
Pool<CitizenInstance> s_citizens;
std::mutex s_lock;

}  // namespace

void UnitInstancePool::InitWithCapacity(int32_t a_capacity, bool a_fill) {
  const std::lock_guard guard(s_lock);
  s_units.ready.reserve(static_cast<size_t>(a_capacity));
  s_citizens.ready.reserve(static_cast<size_t>(a_capacity));
  if (!a_fill) return;
  s_units.Fill(a_capacity);
  s_citizens.Fill(a_capacity);
}

Ref<UnitInstance> UnitInstancePool::PopUnit() {
  const std::lock_guard guard(s_lock);
  return s_units.Pop();
}
Ref<CitizenInstance> UnitInstancePool::PopCitizen() {
  const std::lock_guard guard(s_lock);
  return s_citizens.Pop();
}
void UnitInstancePool::ResetAndClearPool() {
  const std::lock_guard guard(s_lock);
  s_citizens.RecycleAll();
  s_units.RecycleAll();
}

int32_t UnitInstancePool::NewUnitCount() {
  return static_cast<int32_t>(s_units.ready.size());
}
int32_t UnitInstancePool::UsedUnitCount() {
  return static_cast<int32_t>(s_units.used.size());
}
int32_t UnitInstancePool::NewCitizenCount() {
  return static_cast<int32_t>(s_citizens.ready.size());
}
int32_t UnitInstancePool::UsedCitizenCount() {
  return static_cast<int32_t>(s_citizens.used.size());
}

}  // namespace qorv
