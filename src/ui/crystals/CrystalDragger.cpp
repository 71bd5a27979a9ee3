#include "ui/crystals/CrystalDragger.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "ui/crystals/CrystalEntry.h"
#include "ui/crystals/UnitAndEquippedCrystalsEntry.h"

namespace qorv {

QORV_DESCRIBE(CrystalDragger) {
  type.Add("m_draggedCrystalTransform", &Self::m_draggedCrystalTransform);
  type.Add("m_scaleTarget", &Self::m_scaleTarget);
}

Event<CrystalInstance*> CrystalDragger::OnStartCrystalDrag;
Event<CrystalInstance*, bool> CrystalDragger::OnEndCrystalDrag;
Event<CrystalInstance*, bool> CrystalUnequipDragger::OnEndUnequipCrystalDrag;

CrystalDragger::CrystalDragger() = default;
CrystalDragger::~CrystalDragger() = default;
void CrystalDragger::Init(CrystalEntry* /*a_crystalUI*/, SceneObject* /*a_transform*/) {
  NotBuilt("CrystalDragger::Init");
}
void CrystalDragger::OnCrystalEquipped(bool /*a_success*/) {
  NotBuilt("CrystalDragger::OnCrystalEquipped");
}
void CrystalDragger::FinishMove() {
  NotBuilt("CrystalDragger::FinishMove");
}
void CrystalDragger::FinishDrag(bool /*a_success*/) {
  NotBuilt("CrystalDragger::FinishDrag");
}
void CrystalDragger::OnEnabled() {
  NotBuilt("CrystalDragger::OnEnabled");
}
void CrystalDragger::OnDragReady(PointerData& /*a_data*/) {
  NotBuilt("CrystalDragger::OnDragReady");
}
void CrystalDragger::OnDragBegin(PointerData& /*a_data*/) {
  NotBuilt("CrystalDragger::OnDragBegin");
}
void CrystalDragger::OnDrag(PointerData& /*a_data*/) {
  NotBuilt("CrystalDragger::OnDrag");
}
void CrystalDragger::OnDragEnd(PointerData& /*a_data*/) {
  NotBuilt("CrystalDragger::OnDragEnd");
}
bool CrystalDragger::Takes(float /*a_angle*/) const {
  NotBuilt("CrystalDragger::Takes");
}
void CrystalDragger::MovedOver(const std::vector<Visual*>& /*a_below*/) {
  NotBuilt("CrystalDragger::MovedOver");
}
void CrystalDragger::Drop(const std::vector<Visual*>& /*a_below*/) {
  NotBuilt("CrystalDragger::Drop");
}
const Visual* CrystalDragger::FindTagged(const std::vector<Visual*>& /*a_below*/, const char* /*a_tag*/) {
  NotBuilt("CrystalDragger::FindTagged");
}
CrystalInstance* CrystalDragger::Crystal() const {
  NotBuilt("CrystalDragger::Crystal");
}
void CrystalDragger::Take() {
  NotBuilt("CrystalDragger::Take");
}
void CrystalDragger::LeaveToList(PointerData& /*a_data*/) {
  NotBuilt("CrystalDragger::LeaveToList");
}
Button* CrystalDragger::TapTarget() const {
  NotBuilt("CrystalDragger::TapTarget");
}
void CrystalDragger::RequestEquip(UnitAndEquippedCrystalsEntry& /*a_bar*/) {
  NotBuilt("CrystalDragger::RequestEquip");
}

QORV_DESCRIBE(CrystalUnequipDragger) {}

void CrystalUnequipDragger::FinishDrag(bool /*a_success*/) {
  NotBuilt("CrystalUnequipDragger::FinishDrag");
}
void CrystalUnequipDragger::OnDragEnd(PointerData& /*a_data*/) {
  NotBuilt("CrystalUnequipDragger::OnDragEnd");
}
bool CrystalUnequipDragger::Takes(float /*a_angle*/) const {
  NotBuilt("CrystalUnequipDragger::Takes");
}
void CrystalUnequipDragger::MovedOver(const std::vector<Visual*>& /*a_below*/) {
  NotBuilt("CrystalUnequipDragger::MovedOver");
}
void CrystalUnequipDragger::Drop(const std::vector<Visual*>& /*a_below*/) {
  NotBuilt("CrystalUnequipDragger::Drop");
}

}  // namespace qorv
