// The badge with the town experience that a level-up gives. It is grey if there is no next level.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Material;
class Visual;

class XPViewUI final : public Component {
  QORV_TYPE(XPViewUI, Component)
 public:
  XPViewUI();
  ~XPViewUI() override;

  void SetEnabled(bool a_enabled);  // changes only the colours

 private:
  // Set by the .tree file.
  Ref<Visual> m_xpImage;
  Ref<Visual> m_xpText;
  Ref<Visual> m_xpButtonImage;
  Ref<Material> m_grayMaterial;
  Ref<Material> m_colorMaterial;
  Color m_grayTextColor{1, 1, 1, 1};
  Color m_normalTextColor{1, 1, 1, 1};
};

}  // namespace qorv
