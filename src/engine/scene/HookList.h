// The components that override one of the frame hooks, by frame order, then by the order of enabling. Components can be
// added and removed while the hooks are running.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

class HookList {
 public:
  // a_slot: the member in which components store their position in this list.
  explicit HookList(uint32_t Component::* a_slot) : m_slot(a_slot) {}

  void Add(Component& a_component) {
    Group& group = GroupOf(a_component);
    a_component.*m_slot = static_cast<uint32_t>(group.components.size());
    group.components.push_back(&a_component);
  }
  void Remove(Component& a_component) {
    Group& group = GroupOf(a_component);
    group.components[a_component.*m_slot] = nullptr;
    group.hasGaps = true;
  }

  // The next Run calls the components that are in the list now, but none that are added later.
  void MarkDue() {
    for (auto& [order, group] : m_groups) {
      if (group.hasGaps) RemoveGaps(group);
      group.due = group.components.size();
    }
  }
  template <class Call>
  void Run(const char* a_name, Call a_call) {
    for (auto& [order, group] : m_groups) {
      for (size_t i = 0; i < group.due; ++i) {
        Component* component = group.components[i];
        if (component) Guarded(component, a_name, [&] { a_call(*component); });
      }
      group.due = 0;
    }
  }

 private:
  struct Group {
    std::vector<Component*> components;
    size_t due = 0;
    bool hasGaps = false;
  };

  Group& GroupOf(const Component& a_component) { return m_groups[a_component.Type().Facts().frameOrder]; }
  void RemoveGaps(Group& a_group) {
    std::erase(a_group.components, nullptr);
    for (size_t i = 0; i < a_group.components.size(); ++i) a_group.components[i]->*m_slot = static_cast<uint32_t>(i);
    a_group.hasGaps = false;
  }

  uint32_t Component::* m_slot;
  std::map<int, Group> m_groups;
};

}  // namespace qorv
