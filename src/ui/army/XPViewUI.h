// The badge that tells how much town experience a level-up brings; grey when there is none to come.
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

  void SetEnabled(bool a_enabled);  // its colours; the component stays as it is

 private:
  // Set in the tree.
  Ref<Visual> m_xpImage;
  Ref<Visual> m_xpText;
  Ref<Visual> m_xpButtonImage;
  Ref<Material> m_grayMaterial;
  Ref<Material> m_colorMaterial;
  Color m_grayTextColor{1, 1, 1, 1};
  Color m_normalTextColor{1, 1, 1, 1};
};

}  // namespace qorv
