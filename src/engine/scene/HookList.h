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
  explicit HookList(uint32_t Component::*a_slot) : m_slot(a_slot) {}

  void Add(Component& a_component) {
    Band& band = BandOf(a_component);
    a_component.*m_slot = static_cast<uint32_t>(band.components.size());
    band.components.push_back(&a_component);
  }
  void Remove(Component& a_component) {
    Band& band = BandOf(a_component);
    band.components[a_component.*m_slot] = nullptr;
    band.hasGaps = true;
  }

  // The next Run calls the components that are in the list now, but none that are added later.
  void MarkDue() {
    for (auto& [order, band] : m_bands) {
      if (band.hasGaps) Close(band);
      band.due = band.components.size();
    }
  }
  template <class Call>
  void Run(const char* a_name, Call a_call) {
    for (auto& [order, band] : m_bands) {
      for (size_t i = 0; i < band.due; ++i) {
        Component* component = band.components[i];
        if (component) Guarded(component, a_name, [&] { a_call(*component); });
      }
      band.due = 0;
    }
  }

 private:
  struct Band {
    std::vector<Component*> components;
    size_t due = 0;
    bool hasGaps = false;
  };

  Band& BandOf(const Component& a_component) { return m_bands[a_component.Type().Facts().frameOrder]; }
  void Close(Band& a_band) {
    std::erase(a_band.components, nullptr);
    for (size_t i = 0; i < a_band.components.size(); ++i) a_band.components[i]->*m_slot = static_cast<uint32_t>(i);
    a_band.hasGaps = false;
  }

  uint32_t Component::*m_slot;
  std::map<int, Band> m_bands;
};

}  // namespace qorv
