// An event that can call methods named in content files, besides the listeners that are added in code. Used for clicks
// and changes of controls, and as a field of components.
//
//   BoundEvent<> onClick;                                  type.Add("onClick", &Self::onClick);
//   BoundEvent<bool> onChanged;
//   "onClick": [{"on": "#/HintView", "call": "Finish", "with": 1}]
//   button.onClick.Add(this, &View::Close);                button.onClick.Raise();
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/types/Value.h"

namespace qorv {

struct BoundCall {
  QORV_STRUCT(BoundCall)
  Ref<Component> on;  // null: the call is skipped
  std::string call;   // a method of the component's class or of a base class
  Value with;         // argument: empty, a number, a bool or a string
  bool enabled = true;

  // Calls the method with the argument `with`. If that is empty, passes a_given, the argument of the event, provided
  // that the method accepts it.
  void Run(const Value& a_given = {}) const;
};

template <class... Args>
class BoundEvent : public Event<Args...> {
 public:
  std::vector<BoundCall> calls;

  bool Has() const { return !calls.empty() || Event<Args...>::Has(); }

  // Runs the bound calls in order, then the listeners that were added in code. An exception in a bound call is logged
  // and does not stop the others.
  void Raise(Args... a_arguments) const {
    for (size_t i = 0; i < calls.size(); ++i) {
      const BoundCall call = calls[i];  // a copy: the call may change the list
      call.Run(Given(a_arguments...));
    }
    Event<Args...>::Raise(a_arguments...);
  }

 private:
  static Value Given() { return {}; }
  static Value Given(const auto& a_first, const auto&...) { return a_first; }
};

// The type registry treats the event as the list of its calls. Copying an event copies the calls, but not the
// listeners.
template <class... Args>
struct TypeShape<BoundEvent<Args...>> {
  using Bound = BoundEvent<Args...>;
  static const TypeInfo& Make() {
    static const ValueOperations values = [] {
      ValueOperations result = OperationsOf<Bound>();
      result.copy = [](void* a_new, const void* a_from) { (new (a_new) Bound)->calls = CallsOf(a_from); };
      result.assign = [](void* a_to, const void* a_from) { static_cast<Bound*>(a_to)->calls = CallsOf(a_from); };
      return result;
    }();
    ListOperations list;
    list.count = [](const void* a_event) { return CallsOf(a_event).size(); };
    list.at = [](void* a_event, size_t a_index) -> void* { return &static_cast<Bound*>(a_event)->calls[a_index]; };
    list.clear = [](void* a_event) { static_cast<Bound*>(a_event)->calls.clear(); };
    list.append = [](void* a_event) -> void* { return &static_cast<Bound*>(a_event)->calls.emplace_back(); };
    return TypeMaker::List("BoundEvent", &TypeOf<BoundCall>, values, list);
  }

 private:
  static const std::vector<BoundCall>& CallsOf(const void* a_event) {
    return static_cast<const Bound*>(a_event)->calls;
  }
};

}  // namespace qorv
