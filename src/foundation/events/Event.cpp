#include "foundation/events/Event.h"

#include <algorithm>

namespace qorv {

namespace {

constexpr uintptr_t c_busy = 1;

// Locks the pointer for the few instructions that read or replace it, and returns it.
uintptr_t Lock(std::atomic<uintptr_t>& a_list) {
  for (;;) {
    uintptr_t list = a_list.load(std::memory_order_relaxed) & ~c_busy;
    if (a_list.compare_exchange_weak(list, list | c_busy, std::memory_order_acquire, std::memory_order_relaxed)) {
      return list;
    }
  }
}

}  // namespace

EventBase::EventBase(const EventBase& a_other) noexcept : m_list(reinterpret_cast<uintptr_t>(a_other.AcquireList())) {}

EventBase& EventBase::operator=(const EventBase& a_other) noexcept {
  if (this == &a_other) return *this;
  const List* next = a_other.AcquireList();
  uintptr_t old = Lock(m_list);
  m_list.store(reinterpret_cast<uintptr_t>(next), std::memory_order_release);
  if (old) reinterpret_cast<const List*>(old)->DropReference();
  return *this;
}

EventBase::~EventBase() {
  if (uintptr_t list = m_list.load(std::memory_order_acquire)) reinterpret_cast<const List*>(list)->DropReference();
}

const EventBase::List* EventBase::AcquireList() const {
  if (m_list.load(std::memory_order_relaxed) == 0) return nullptr;
  uintptr_t list = Lock(m_list);
  if (list) reinterpret_cast<const List*>(list)->AddReference();
  m_list.store(list, std::memory_order_release);
  return reinterpret_cast<const List*>(list);
}

// Copies the list, changes the copy and puts it in place. Starts again if another thread replaced the list meanwhile.
template <class Change>
void EventBase::Replace(Change a_change) {
  for (;;) {
    Ref<List> next = New<List>();
    const List* present = AcquireList();
    if (present) {
      next->entries.reserve(present->entries.size() + 1);
      std::ranges::copy_if(present->entries, std::back_inserter(next->entries),
                           [](const Subscription& a_entry) { return !a_entry.IsGone(); });
    }
    a_change(next->entries);
    const uintptr_t old = Lock(m_list);
    const bool isMine = old == reinterpret_cast<uintptr_t>(present);
    if (isMine) {
      List* list = next->entries.empty() ? nullptr : next.Get();
      if (list) list->AddReference();
      m_list.store(reinterpret_cast<uintptr_t>(list), std::memory_order_release);
    } else {
      m_list.store(old, std::memory_order_release);
    }
    if (present) {
      present->DropReference();
      if (isMine) present->DropReference();
    }
    if (isMine) return;
  }
}

bool EventBase::Has() const {
  Snapshot snapshot(*this);
  return std::any_of(snapshot.begin(), snapshot.end(),
                     [](const Subscription& a_entry) { return a_entry.IsListening(); });
}

void EventBase::Clear() {
  *this = EventBase();
}

EventBase::Subscription EventBase::For(Object* a_subscriber) {
  Subscription result;
  if (a_subscriber) result.subscriber = a_subscriber->LifetimeToken();
  return result;
}

EventToken EventBase::Put(Subscription a_subscription) {
  static std::atomic<uint64_t> s_lastToken{0};
  a_subscription.token = ++s_lastToken;
  Replace([&](std::vector<Subscription>& a_entries) { a_entries.push_back(a_subscription); });
  return {a_subscription.token};
}

template <class Entries, class Equal>
static void RemoveNewest(Entries& a_entries, Equal a_equal) {
  auto found = std::find_if(a_entries.rbegin(), a_entries.rend(), a_equal);
  if (found != a_entries.rend()) a_entries.erase(std::next(found).base());
}

void EventBase::Take(const Subscription& a_equal) {
  Replace([&](std::vector<Subscription>& a_entries) {
    RemoveNewest(a_entries, [&](const Subscription& a_entry) {
      return a_entry.target == a_equal.target && a_entry.call == a_equal.call &&
             std::ranges::equal(a_entry.method, a_equal.method);
    });
  });
}

void EventBase::Remove(EventToken a_token) {
  if (!a_token) return;  // the token was never assigned
  Replace([&](std::vector<Subscription>& a_entries) {
    RemoveNewest(a_entries, [&](const Subscription& a_entry) { return a_entry.token == a_token.number; });
  });
}

void EventBase::JoinWith(const EventBase& a_other) {
  Snapshot added(a_other);
  Replace([&](std::vector<Subscription>& a_entries) { a_entries.insert(a_entries.end(), added.begin(), added.end()); });
}

}  // namespace qorv
