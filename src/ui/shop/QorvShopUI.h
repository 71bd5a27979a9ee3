// The shop.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "ui/shop/QorvShopCategory.h"

namespace qorv {

class QorvShopUI final : public Component {
  QORV_TYPE(QorvShopUI, Component)
 public:
  static Event<> OnStoreOpen;
  static Event<> OnStoreClose;

  static QorvShopUI* Instance();  // the open one; may be none

  // a_accessPoint: from where it was opened, for the analytics.
  void Init(QorvShopCategory::CategoryType a_startingCategory, const std::string& a_accessPoint);
  void JumpToCategory(QorvShopCategory::CategoryType a_category);
  void PromptForTPJump();
  void PromptForGoldJump();
  void PromptForDustJump();
  void ForceCloseUI();
  void SetWaitingOnStoreActive(bool a_waits);  // covers the shelves during a purchase
};

}  // namespace qorv
