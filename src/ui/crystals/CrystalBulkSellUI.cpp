/*
 * Shows the count and the sale value of the marked crystals and passes button presses on to the
 * callbacks given to Init. It sells nothing itself: its user supplies the numbers through
 * UpdateAmtText and does the selling in OnSell.
 */
#include "ui/crystals/CrystalBulkSellUI.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalServices.h"

namespace qorv {

QORV_DESCRIBE(CrystalBulkSellUI) {
  QORV_FIELDS(m_numArtifactsLT, m_amtIcon, m_amtText, m_panelImage);
  QORV_METHODS(OnSellClicked, OnSellWithoutCloseClicked, OnCancelClicked);
}

CrystalBulkSellUI::CrystalBulkSellUI() = default;
CrystalBulkSellUI::~CrystalBulkSellUI() = default;

void CrystalBulkSellUI::Init(std::function<void()> a_onSell, std::function<void()> a_onCancel) {
  OnSell = std::move(a_onSell);
  OnCancel = std::move(a_onCancel);
  UpdateAmtText(0, 0);
  // Dust is the default. For another currency, SetPanelCurrencyIcon must be called after Init,
  // which would otherwise overwrite the icon.
  SetPanelCurrencyIcon(CrystalServices::ResourceIcon(Enums::RTYPE::DUST, true));
}
void CrystalBulkSellUI::UpdateAmtText(int32_t a_sellValue, int32_t a_numArtifacts) {
  UIUtils::SetMadlibArgs(m_amtText, "NUM", a_sellValue, true);
  UIUtils::SetMadlibArgs(m_numArtifactsLT, "NUM", a_numArtifacts, true);
}
void CrystalBulkSellUI::Close() {
  Destroy(&Owner());
}

void CrystalBulkSellUI::SetTextColor(Color a_color) {
  CrystalServices::Tint(m_numArtifactsLT, a_color);
}
void CrystalBulkSellUI::SetPanelCurrencyIcon(int32_t a_tid) {
  SpriteDisplayData::UpdateImage(m_amtIcon, a_tid);
}
void CrystalBulkSellUI::SetPanelImage(int32_t a_tid) {
  SpriteDisplayData::UpdateImage(m_panelImage, a_tid);
}

void CrystalBulkSellUI::OnSellClicked() {
  // Calls a copy, so the running function stays alive even if it replaces OnSell.
  if (const auto onSell = OnSell) onSell();
  Close();
}
void CrystalBulkSellUI::OnSellWithoutCloseClicked() {
  if (const auto onSell = OnSell) onSell();
  // The panel stays open, so both numbers return to 0 once the callback has run.
  UpdateAmtText(0, 0);
}
void CrystalBulkSellUI::OnCancelClicked() {
  if (const auto onCancel = OnCancel) onCancel();
  Close();
}

}  // namespace qorv
