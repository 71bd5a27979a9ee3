// A list of subscribers that are called in the order in which they were added. Classes offer events as members or
// static members. An event is a value: it can be copied, joined with another one and assigned.
//
//   Event<int> OnProgress;                         Event<bool(const Item&)> CanSell;
//   OnProgress.Add(this, &View::ShowProgress);     bool can = CanSell.Raise(item);  // the last subscriber's result
//
// A component that only listens while it is shown subscribes once, in OnCreated:
//
//   GuildNews.AddWhileRunning(this, &GuildScreen::ShowNews);
//
// A subscription keeps a plain object alive, like a Ref. It does not keep scene objects and components alive; they are
// skipped once they are destroyed. Adding and removing is thread-safe.
#pragma once

#include <atomic>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

// Identifies the subscription of a function object, since function objects cannot be compared.
struct EventToken {
  uint64_t number = 0;
  explicit operator bool() const { return number != 0; }
};

// The parts of an event that do not depend on its arguments.
class EventBase {
 public:
  constexpr EventBase() noexcept = default;
  EventBase(const EventBase& a_other) noexcept;
  EventBase& operator=(const EventBase& a_other) noexcept;
  ~EventBase();

  // True if Raise would call at least one subscriber.
  bool Has() const;
  void Clear();
  void Remove(EventToken a_token);

 protected:
  struct Subscription {
    Ref<Object> subscriber;  // reads as null once the subscriber is destroyed; never set for free functions
    Ref<Object> function;    // owns the function object
    void* target = nullptr;
    alignas(void*) std::byte method[2 * sizeof(void*)] = {};
    void (*call)() = nullptr;
    bool (*isRunning)(void* a_target) = nullptr;  // null: called at any time
    uint64_t token = 0;

    bool IsGone() const { return subscriber.Identity() && !subscriber; }
    bool IsListening() const { return !IsGone() && (!isRunning || isRunning(target)); }
    template <class M>
    void SetMethod(M a_method) {
      static_assert(sizeof a_method <= sizeof method);
      std::memcpy(method, &a_method, sizeof a_method);
    }
    template <class M>
    M GetMethod() const {
      M result;
      std::memcpy(&result, method, sizeof result);
      return result;
    }
  };

  // A list of subscribers. It is never changed once it is in place, only replaced.
  struct List : Object {
    std::vector<Subscription> entries;
  };
  class Snapshot {
   public:
    explicit Snapshot(const EventBase& a_event) : m_list(a_event.AcquireList()) {}
    ~Snapshot() {
      if (m_list) m_list->DropReference();
    }
    Snapshot(const Snapshot&) = delete;
    Snapshot& operator=(const Snapshot&) = delete;
    const Subscription* begin() const { return m_list ? m_list->entries.data() : nullptr; }
    const Subscription* end() const { return m_list ? m_list->entries.data() + m_list->entries.size() : nullptr; }

   private:
    const List* m_list;
  };

  static Subscription For(Object* a_subscriber);
  EventToken Put(Subscription a_subscription);
  void Take(const Subscription& a_equal);
  void JoinWith(const EventBase& a_other);

 private:
  const List* AcquireList() const;
  template <class Change>
  void Replace(Change a_change);

  // The address of the List. Its lowest bit is a lock, set while a thread reads or replaces the pointer.
  mutable std::atomic<uintptr_t> m_list{0};
};

template <class Result, class... Args>
class EventOf : public EventBase {
 public:
  // Adds a method of an Object. The same method may be added more than once.
  template <class C, class M, class T>
    requires std::is_function_v<M>
  void Add(C* a_object, M T::* a_method) {
    if (a_object) Put(MethodOf(a_object, a_method));
  }
  template <class C, class M, class T>
    requires std::is_function_v<M>
  void Add(const Ref<C>& a_object, M T::* a_method) {
    Add(a_object.Get(), a_method);
  }
  // Adds a method of a component. It is called only while the component is enabled and its object is shown.
  template <class C, class M, class T>
    requires std::is_function_v<M>
  void AddWhileRunning(C* a_component, M T::* a_method) {
    Subscription added = MethodOf(a_component, a_method);
    added.isRunning = [](void* a_target) { return static_cast<const C*>(static_cast<T*>(a_target))->Running(); };
    Put(std::move(added));
  }
  // Adds a function object. It is called until it is removed with the returned token, or until a_owner (may be null) is
  // destroyed.
  template <class F>
    requires std::invocable<F&, Args&...>
  EventToken Add(Object* a_owner, F a_function) {
    struct Holder : Object {
      explicit Holder(F&& a_held) : held(std::move(a_held)) {}
      F held;
    };
    Subscription added = For(a_owner);
    Ref<Holder> holder = New<Holder>(std::move(a_function));
    added.target = &holder->held;
    added.function = std::move(holder);
    added.call = reinterpret_cast<void (*)()>(&CallFunction<F>);
    return Put(std::move(added));
  }
  // Adds a free function or a static member function.
  template <class R, class... A>
  void Add(R (*a_function)(A...)) {
    Put(Free(a_function));
  }

  // Removes the newest of several equal subscriptions. Does nothing if there is none.
  using EventBase::Remove;
  template <class C, class M, class T>
    requires std::is_function_v<M>
  void Remove(C* a_object, M T::* a_method) {
    if (a_object) Take(MethodOf(a_object, a_method));
  }
  template <class C, class M, class T>
    requires std::is_function_v<M>
  void Remove(const Ref<C>& a_object, M T::* a_method) {
    Remove(a_object.Peek(), a_method);
  }
  template <class R, class... A>
  void Remove(R (*a_function)(A...)) {
    Take(Free(a_function));
  }

  // Appends the subscribers of the other event.
  void Join(const EventOf& a_other) { JoinWith(a_other); }

  // Calls the current subscribers in order. An exception from one of them reaches the caller, and the remaining ones
  // are not called. Returns the result of the last subscriber, or a default-constructed one if there are no
  // subscribers.
  Result Raise(Args... a_arguments) const {
    Snapshot snapshot(*this);
    if constexpr (std::is_void_v<Result>) {
      for (const Subscription& entry : snapshot) {
        if (entry.IsListening()) reinterpret_cast<Call>(entry.call)(entry, a_arguments...);
      }
    } else {
      Result result{};
      for (const Subscription& entry : snapshot) {
        if (entry.IsListening()) result = reinterpret_cast<Call>(entry.call)(entry, a_arguments...);
      }
      return result;
    }
  }

 private:
  using Call = Result (*)(const Subscription&, Args&...);

  template <class F>
  static Result Invoke(F&& a_call, Args&... a_arguments) {
    if constexpr (std::is_void_v<Result>) {
      a_call(a_arguments...);
    } else {
      return a_call(a_arguments...);
    }
  }
  template <class M, class T>
  static Result CallMethod(const Subscription& a_entry, Args&... a_arguments) {
    return Invoke(std::bind_front(a_entry.GetMethod<M T::*>(), static_cast<T*>(a_entry.target)), a_arguments...);
  }
  template <class F>
  static Result CallFunction(const Subscription& a_entry, Args&... a_arguments) {
    return Invoke(*static_cast<F*>(a_entry.target), a_arguments...);
  }
  template <class F>
  static Result CallFree(const Subscription& a_entry, Args&... a_arguments) {
    return Invoke(a_entry.GetMethod<F>(), a_arguments...);
  }

  template <class C, class M, class T>
  static Subscription MethodOf(C* a_object, M T::* a_method) {
    Subscription result = For(a_object);
    result.target = static_cast<T*>(a_object);
    result.SetMethod(a_method);
    result.call = reinterpret_cast<void (*)()>(&CallMethod<M, T>);
    return result;
  }
  template <class F>
  static Subscription Free(F a_function) {
    Subscription result;
    result.SetMethod(a_function);
    result.call = reinterpret_cast<void (*)()>(&CallFree<F>);
    return result;
  }
};

template <class... Args>
class Event : public EventOf<void, Args...> {};

// An event with a result.
template <class Result, class... Args>
class Event<Result(Args...)> : public EventOf<Result, Args...> {};

}  // namespace qorv
