// Tags in the corners of a ShopItemEntry: ShopTagUI for sales, ShopBundleTagUI for items with a banner.
#pragma once

#include "engine/scene/Component.h"
#include "ui/shop/TagData.h"

namespace qorv {

class MadlibBlock;
class Picture;
class Visual;

class ShopTagUI final : public Component {
  QORV_TYPE(ShopTagUI, Component)
 public:
  ShopTagUI();
  ~ShopTagUI() override;

  void Init(const TagData::TagInfo& a_info, const Ref<MadlibBlock>& a_args);

 private:
  // Set by the .tree file.
  Ref<Picture> m_iconImage;
  Ref<Visual> m_title;
};

class ShopBundleTagUI final : public Component {
  QORV_TYPE(ShopBundleTagUI, Component)
 public:
  ShopBundleTagUI();
  ~ShopBundleTagUI() override;

  void Init(const Ref<LocalizationText>& a_text, const Ref<MadlibBlock>& a_args);

 private:
  // Set by the .tree file.
  Ref<Visual> m_text;
  Ref<Visual> m_amountDisplayText;
  Ref<LocalizationText> m_amountText;
};

}  // namespace qorv
