// Distributes entries over rows. Each row is a layout group instantiated from a template.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class LayoutEntryOrganizer final : public Component {
  QORV_TYPE(LayoutEntryOrganizer, Component)
 public:
  void Init(const std::vector<Component*>& a_entries);
  int32_t NumberOfLayouts() const { return static_cast<int32_t>(m_layoutGroups.size()); }

 private:
  int32_t m_layoutUITID = 0;
  int32_t m_constraintCount = 1;      // entries per row
  int32_t m_constraintThreshold = 0;  // with fewer entries than this, each row has one entry less
  std::vector<Ref<SceneObject>> m_layoutGroups;
};

}  // namespace qorv
