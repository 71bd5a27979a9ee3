// A popup that shows how much of a resource the player has received.
#pragma once

#include "foundation/types/Enums.h"
#include "tutorial/popups/PopupAction.h"

namespace qorv {

class ResourceCollectionPopupAction : public PopupAction {
  QORV_TYPE(ResourceCollectionPopupAction, PopupAction)
 public:
  void Start() override;

 private:
  Enums::RTYPE m_resourceType = Enums::RTYPE::GOLD;
  int32_t m_amount = 0;
};

}  // namespace qorv
