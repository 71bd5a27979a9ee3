#include "ui/shop/ShopTabUI.h"

#include "engine/screen/Picture.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

QORV_DESCRIBE(ShopTabUI) {
  QORV_FIELDS(m_categoryType, m_icon, m_disabledIconColor, m_label, m_background, m_activeSprite, m_inactiveSprite);
  QORV_METHODS(OnSelected);
}

ShopTabUI::ShopTabUI() = default;
ShopTabUI::~ShopTabUI() = default;

void ShopTabUI::SetActive(bool a_active) {
  constexpr Color c_white{1, 1, 1, 1};
  if (m_background) m_background->SetSprite(a_active ? m_activeSprite : m_inactiveSprite);
  if (m_label) m_label->SetColor(a_active ? c_white : ShopItemEntry::DisabledColor);
  if (m_icon) m_icon->SetColor(a_active ? c_white : m_disabledIconColor);
}

void ShopTabUI::OnSelected() {
  if (QorvShopUI* shop = QorvShopUI::Instance()) shop->TabClicked(this);
}

}  // namespace qorv
