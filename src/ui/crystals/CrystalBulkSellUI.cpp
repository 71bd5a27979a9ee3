#include "ui/crystals/CrystalBulkSellUI.h"

#include "client/NotBuilt.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CrystalBulkSellUI) {
  type.Add("m_numArtifactsLT", &Self::m_numArtifactsLT);
  type.Add("m_amtIcon", &Self::m_amtIcon);
  type.Add("m_amtText", &Self::m_amtText);
  type.Add("m_panelImage", &Self::m_panelImage);
  type.Method("OnSellClicked", &Self::OnSellClicked);
  type.Method("OnSellWithoutCloseClicked", &Self::OnSellWithoutCloseClicked);
  type.Method("OnCancelClicked", &Self::OnCancelClicked);
}

CrystalBulkSellUI::CrystalBulkSellUI() = default;
CrystalBulkSellUI::~CrystalBulkSellUI() = default;
void CrystalBulkSellUI::Init(std::function<void()> /*a_onSell*/, std::function<void()> /*a_onCancel*/) {
  NotBuilt("CrystalBulkSellUI::Init");
}
void CrystalBulkSellUI::UpdateAmtText(int32_t /*a_sellValue*/, int32_t /*a_numArtifacts*/) {
  NotBuilt("CrystalBulkSellUI::UpdateAmtText");
}
void CrystalBulkSellUI::Close() {
  NotBuilt("CrystalBulkSellUI::Close");
}
void CrystalBulkSellUI::SetTextColor(Color /*a_color*/) {
  NotBuilt("CrystalBulkSellUI::SetTextColor");
}
void CrystalBulkSellUI::SetPanelCurrencyIcon(int32_t /*a_tid*/) {
  NotBuilt("CrystalBulkSellUI::SetPanelCurrencyIcon");
}
void CrystalBulkSellUI::SetPanelImage(int32_t /*a_tid*/) {
  NotBuilt("CrystalBulkSellUI::SetPanelImage");
}
void CrystalBulkSellUI::OnSellClicked() {
  NotBuilt("CrystalBulkSellUI::OnSellClicked");
}
void CrystalBulkSellUI::OnSellWithoutCloseClicked() {
  NotBuilt("CrystalBulkSellUI::OnSellWithoutCloseClicked");
}
void CrystalBulkSellUI::OnCancelClicked() {
  NotBuilt("CrystalBulkSellUI::OnCancelClicked");
}

}  // namespace qorv
