#include "ui/safes/CrystalRewardEntry.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalInstance.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CrystalRewardEntry::DisplayState) {
  QORV_MEMBERS(CrystalRewardEntry::DisplayState, HIDDEN, REVEALED, REVEALED_IDLE);
}

QORV_DESCRIBE(CrystalRewardEntry) {
  type.Add("m_revealFX", &Self::m_revealFX);
}

CrystalRewardEntry::CrystalRewardEntry() = default;
CrystalRewardEntry::~CrystalRewardEntry() = default;

void CrystalRewardEntry::UpdateView(CrystalAttributeData* /*a_data*/, bool /*a_animateUpdate*/) {
  NotBuilt("CrystalRewardEntry::UpdateView");
}

void CrystalRewardEntry::UpdateView(Ref<qorv::CrystalInstance> /*a_instance*/, int32_t /*a_emptySlotNum*/) {
  NotBuilt("CrystalRewardEntry::UpdateView");
}

void CrystalRewardEntry::OnTap() {
  NotBuilt("CrystalRewardEntry::OnTap");
}

void CrystalRewardEntry::OnShowDetails() {
  NotBuilt("CrystalRewardEntry::OnShowDetails");
}

qorv::CrystalInstance* CrystalRewardEntry::CrystalInstance() const {
  return m_crystalInstance.Get();
}

}  // namespace qorv
