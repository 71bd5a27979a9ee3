// A tab of the shop. Scrolls to the section with its category.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"
#include "ui/shop/QorvShopCategory.h"

namespace qorv {

class Picture;
class Sprite;
class Visual;

class ShopTabUI final : public Component {
  QORV_TYPE(ShopTabUI, Component)
 public:
  ShopTabUI();
  ~ShopTabUI() override;

  QorvShopCategory::CategoryType CategoryType() const { return m_categoryType; }
  void SetActive(bool a_active);

  void OnSelected();  // called by name from the .tree file

 private:
  // Set by the .tree file.
  QorvShopCategory::CategoryType m_categoryType = QorvShopCategory::CategoryType::None;
  Ref<Picture> m_icon;
  Color m_disabledIconColor{1, 1, 1, 1};
  Ref<Visual> m_label;
  Ref<Picture> m_background;
  Ref<Sprite> m_activeSprite;
  Ref<Sprite> m_inactiveSprite;
};

}  // namespace qorv
