// A tab of the shop. It leads to the page with its kind of goods.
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

  void OnSelected();  // called by name

 private:
  // Set in the tree.
  QorvShopCategory::CategoryType m_categoryType = QorvShopCategory::CategoryType::None;
  Ref<Picture> m_icon;
  Color m_disabledIconColor{1, 1, 1, 1};
  Ref<Visual> m_label;
  Ref<Picture> m_background;
  Ref<Sprite> m_activeSprite;
  Ref<Sprite> m_inactiveSprite;
};

}  // namespace qorv
