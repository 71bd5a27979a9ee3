#include "ui/shop/ShopTagUI.h"

#include "engine/screen/Picture.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(ShopTagUI) {
  QORV_FIELDS(m_iconImage, m_title);
}
QORV_DESCRIBE(ShopBundleTagUI) {
  QORV_FIELDS(m_text, m_amountDisplayText, m_amountText);
}

ShopTagUI::ShopTagUI() = default;
ShopTagUI::~ShopTagUI() = default;

void ShopTagUI::Init(const TagData::TagInfo& a_info, const Ref<MadlibBlock>& a_args) {
  if (m_iconImage) m_iconImage->SetSprite(a_info.m_icon);
  UIUtils::SetText(m_title, a_info.m_title, a_args);
}

ShopBundleTagUI::ShopBundleTagUI() = default;
ShopBundleTagUI::~ShopBundleTagUI() = default;

void ShopBundleTagUI::Init(const Ref<LocalizationText>& a_text, const Ref<MadlibBlock>& a_args) {
  UIUtils::SetText(m_text, a_text, a_args);
  UIUtils::SetText(m_amountDisplayText, m_amountText, a_args);
}

}  // namespace qorv
