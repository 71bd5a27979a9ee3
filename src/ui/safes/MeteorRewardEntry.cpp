#include "ui/safes/MeteorRewardEntry.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MeteorRewardEntry) {
  type.Add("m_crystalRewardEntryTID", &Self::m_crystalRewardEntryTID);
  type.Add("m_artifactParent", &Self::m_artifactParent);
  type.Add("m_bundleParents", &Self::m_bundleParents);
  type.Add("m_glowFXParent", &Self::m_glowFXParent);
  type.Add("m_fragmentParents", &Self::m_fragmentParents);
  type.Add("m_spawnArtifactEntries", &Self::m_spawnArtifactEntries);
}

MeteorRewardEntry::MeteorRewardEntry() = default;
MeteorRewardEntry::~MeteorRewardEntry() = default;

Event<> MeteorRewardEntry::OnAllArtifactsRevealed;

Event<CrystalRewardEntry*> MeteorRewardEntry::OnShowArtifactsDetails;

void MeteorRewardEntry::Init(LootRewardInfo& /*a_reward*/, const MeteorModelData& /*a_modelData*/) {
  NotBuilt("MeteorRewardEntry::Init");
}

void MeteorRewardEntry::TutorialDisableCallbacks() {
  NotBuilt("MeteorRewardEntry::TutorialDisableCallbacks");
}

void MeteorRewardEntry::OnArtifactRevealed() {
  NotBuilt("MeteorRewardEntry::OnArtifactRevealed");
}

void MeteorRewardEntry::OnShowArtifactDetails(CrystalRewardEntry* /*a_view*/) {
  NotBuilt("MeteorRewardEntry::OnShowArtifactDetails");
}

void MeteorRewardEntry::TurnOffEmission() {
  NotBuilt("MeteorRewardEntry::TurnOffEmission");
}

}  // namespace qorv
