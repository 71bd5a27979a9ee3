#include "ui/army/XPViewUI.h"

#include "engine/screen/Visual.h"
#include "engine/view/Material.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(XPViewUI) {
  type.Add("m_xpImage", &Self::m_xpImage);
  type.Add("m_xpText", &Self::m_xpText);
  type.Add("m_xpButtonImage", &Self::m_xpButtonImage);
  type.Add("m_grayMaterial", &Self::m_grayMaterial);
  type.Add("m_colorMaterial", &Self::m_colorMaterial);
  type.Add("m_grayTextColor", &Self::m_grayTextColor);
  type.Add("m_normalTextColor", &Self::m_normalTextColor);
}

XPViewUI::XPViewUI() = default;
XPViewUI::~XPViewUI() = default;

void XPViewUI::SetEnabled(bool a_enabled) {
  for (const Ref<Visual>& image : {m_xpImage, m_xpButtonImage}) {
    if (image) image->SetMaterial(a_enabled ? m_colorMaterial : m_grayMaterial);
  }
  if (m_xpText) m_xpText->SetColor(a_enabled ? m_normalTextColor : m_grayTextColor);
}

}  // namespace qorv
