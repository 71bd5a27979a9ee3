#include "client/world/RegionMapTitle.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(RegionMapTitle) {
  QORV_FIELDS(m_regionNameText, m_regionBGs);
}

RegionMapTitle::RegionMapTitle() = default;
RegionMapTitle::~RegionMapTitle() = default;

void RegionMapTitle::Init(const Ref<LocalizationText>& a_text, Enums::FACTION a_faction) {
  const auto chosen = static_cast<size_t>(static_cast<int32_t>(a_faction) + 1);
  if (chosen < m_regionNameText.size()) UIUtils::SetText(m_regionNameText[chosen], a_text);
  for (size_t i = 0; i < m_regionBGs.size(); ++i) UIUtils::SetActive(m_regionBGs[i], i == chosen);
}

}  // namespace qorv
