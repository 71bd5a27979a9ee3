// A badge in SafeOpenUI that shows one bullet point of a booster.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class LocalizationText;
class LocalizedText;

class SafeOpenDMBadge final : public Component {
  QORV_TYPE(SafeOpenDMBadge, Component)
 public:
  SafeOpenDMBadge();
  ~SafeOpenDMBadge() override;

  void SetBadgeText(LocalizationText* a_text);

 private:
  Ref<LocalizedText> m_badgeText;
};

}  // namespace qorv
