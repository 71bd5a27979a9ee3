#include "ui/base/layout/LayoutEntryOrganizer.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(LayoutEntryOrganizer) {
  QORV_FIELDS(m_layoutUITID, m_constraintCount, m_constraintThreshold);
}

void LayoutEntryOrganizer::Init(const std::vector<Component*>& a_entries) {
  const auto count = static_cast<int32_t>(a_entries.size());
  const int32_t perGroup = std::max(count < m_constraintThreshold ? m_constraintCount - 1 : m_constraintCount, 1);
  AssetCacher& cacher = AssetCacher::Get();
  for (int32_t i = 0; i < count; ++i) {
    if (i % perGroup == 0) {
      SceneObject* group = cacher.InstantiateSceneObject(m_layoutUITID, &Owner());
      if (!group) return;
      m_layoutGroups.push_back(group);
    }
    a_entries[static_cast<size_t>(i)]->Owner().SetParent(m_layoutGroups.back().Get(), Keep::Local);
  }
}

}  // namespace qorv
