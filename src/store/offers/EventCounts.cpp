#include "store/offers/EventCounts.h"

#include "foundation/types/Describe.h"
#include "serialization/json/JsonCache.h"

namespace qorv {

using Cache = JsonCache<EventCounts::Counts>;

int32_t EventCounts::GetCount(const std::string& a_cid, const std::string& a_event) {
  const Cache::Record counts = Cache::GetFromCID(PREFIX, a_cid);
  if (!counts) return NOT_PRESENT;
  const auto found = counts->find(a_event);
  return found == counts->end() ? FIRST_VALUE : found->second;
}

static Cache::Record CountsOf(const std::string& a_cid) {
  const Cache::Record counts = Cache::GetFromCID(EventCounts::PREFIX, a_cid);
  return counts ? counts : std::make_shared<EventCounts::Counts>();
}

int32_t EventCounts::IncrementCount(const std::string& a_cid, const std::string& a_event) {
  const Cache::Record counts = CountsOf(a_cid);
  const int32_t count = counts->try_emplace(a_event, FIRST_VALUE).first->second++;
  Cache::SaveToStorage(counts, PREFIX, a_cid, false);
  return count;
}

bool EventCounts::SetCount(const std::string& a_cid, const std::string& a_event, int32_t a_count) {
  const Cache::Record counts = CountsOf(a_cid);
  bool isDone = true;
  if (a_count < FIRST_VALUE) {
    isDone = counts->erase(a_event) > 0;
  } else {
    (*counts)[a_event] = a_count;
  }
  Cache::SaveToStorage(counts, PREFIX, a_cid);
  return isDone;
}

bool EventCounts::ResetAll(const std::string& a_cid) {
  return Cache::Delete(PREFIX, a_cid);
}
EventCounts::Counts EventCounts::GetEventCounts(const std::string& a_cid) {
  return *CountsOf(a_cid);
}

}  // namespace qorv
