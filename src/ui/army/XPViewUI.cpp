/*
 * Switches the badge between its coloured and grey look by exchanging the material of both images
 * and the colour of the text.
 */
#include "ui/army/XPViewUI.h"

#include "engine/screen/Visual.h"
#include "engine/view/Material.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(XPViewUI) {
  QORV_FIELDS(m_xpImage, m_xpText, m_xpButtonImage, m_grayMaterial, m_colorMaterial, m_grayTextColor,
              m_normalTextColor);
}

XPViewUI::XPViewUI() = default;
XPViewUI::~XPViewUI() = default;

void XPViewUI::SetEnabled(bool a_enabled) {
  // Each part is optional: a badge without a button image or text still updates the rest.
  for (const Ref<Visual>& image : {m_xpImage, m_xpButtonImage}) {
    if (image) image->SetMaterial(a_enabled ? m_colorMaterial : m_grayMaterial);
  }
  if (m_xpText) m_xpText->SetColor(a_enabled ? m_normalTextColor : m_grayTextColor);
}

}  // namespace qorv
