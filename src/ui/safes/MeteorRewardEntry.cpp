#include "ui/safes/MeteorRewardEntry.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/view/Particles.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "ui/base/UIUtils.h"
#include "ui/safes/CrystalRewardEntry.h"
#include "ui/safes/LootRewardInfo.h"
#include "ui/safes/MeteorModelData.h"

namespace qorv {

QORV_DESCRIBE(MeteorRewardEntry) {
  QORV_FIELDS(m_crystalRewardEntryTID, m_artifactParent, m_bundleParents, m_glowFXParent, m_fragmentParents,
              m_spawnArtifactEntries);
}

MeteorRewardEntry::MeteorRewardEntry() = default;
MeteorRewardEntry::~MeteorRewardEntry() = default;

Event<> MeteorRewardEntry::OnAllArtifactsRevealed;

Event<CrystalRewardEntry*> MeteorRewardEntry::OnShowArtifactsDetails;

using Artifacts = std::vector<Ref<CrystalAttributeDataReward>>;

static Artifacts ArtifactsOf(const LootTableRewards* a_rewards) {
  Artifacts artifacts;
  if (!a_rewards) return artifacts;
  for (const Ref<LootTableReward>& reward : a_rewards->Rewards) {
    const Ref<CrystalAttributeDataReward> artifact = As<CrystalAttributeDataReward>(reward);
    if (artifact && artifact->AttributeData()) artifacts.push_back(artifact);
  }
  return artifacts;
}

// Chooses the meteor type for rewards that have artifacts but no SafeTemplate.
static SafePrefabType KindFor(Enums::RARITY a_rarity, bool a_isGiant) {
  const SafePrefabType first = a_isGiant ? SafePrefabType::METEOR_BIG_STARTER : SafePrefabType::METEOR_STARTER;
  if (a_rarity < Enums::RARITY::STARTER || a_rarity > Enums::RARITY::LEGENDARY) return SafePrefabType::METEOR_STARTER;
  return static_cast<SafePrefabType>(static_cast<int32_t>(first) + static_cast<int32_t>(a_rarity));
}

void MeteorRewardEntry::Init(LootRewardInfo& a_reward, const MeteorModelData& a_modelData) {
  AssetCacher& cacher = AssetCacher::Get();
  const Artifacts artifacts = ArtifactsOf(a_reward.LootRewards());
  const bool isGiant = artifacts.size() >= size_t{MeteorModelData::GIANT_ARTIFACT_REWARD_NUM};
  const SafeTemplate* crate = a_reward.CrateTemplate();
  Enums::RARITY rarity = Enums::RARITY::STARTER;
  if (crate) {
    rarity = crate->Rarity;
    ShowGlow(a_modelData, rarity);
  } else {
    for (const auto& artifact : artifacts) rarity = std::max(rarity, artifact->AttributeData()->Rarity);
  }
  const SafePrefabType kind = crate ? crate->OpenSafePrefabType : KindFor(rarity, isGiant);
  for (size_t i = 0; i < m_fragmentParents.size() && i < size_t{MeteorModelData::NUM_FRAGMENTS}; ++i) {
    const int32_t fragment = a_modelData.GetFragmentTID(rarity, isGiant, static_cast<int32_t>(i), kind);
    if (fragment != 0) cacher.InstantiateSceneObject(fragment, m_fragmentParents[i].Get());
  }
  m_numArtifactsGained = std::min(MeteorModelData::NUM_FRAGMENTS, static_cast<int32_t>(artifacts.size()));
  if (!m_spawnArtifactEntries) return;
  m_artifactEntries.clear();
  for (size_t i = 0; i < m_bundleParents.size(); ++i) UIUtils::SetActive(m_bundleParents[i], i < artifacts.size());
  for (size_t i = 0; i < artifacts.size(); ++i) {
    const bool isBundle = artifacts.size() > 2 && i < m_bundleParents.size();
    SceneObject* parent = (isBundle ? m_bundleParents[i] : m_artifactParent).Get();
    auto* card = cacher.InstantiateComponent<CrystalRewardEntry>(m_crystalRewardEntryTID, parent);
    if (!card) continue;
    m_artifactEntries.emplace_back(card);
    card->del_ArtifactRevealed.Add(this, &MeteorRewardEntry::OnArtifactRevealed);
    card->del_ShowArtifactDetails.Add(this, &MeteorRewardEntry::OnShowArtifactDetails);
    // An artifact that cannot be shown must not block the other cards or the close button.
    Guarded(card, "showing an artifact", [&] { card->UpdateView(artifacts[i]->AttributeData(), false); });
  }
}

void MeteorRewardEntry::ShowGlow(const MeteorModelData& a_modelData, Enums::RARITY a_rarity) {
  const auto index = static_cast<size_t>(a_rarity);
  if (!m_glowFXParent || index >= a_modelData.GlowFXTIDs().size()) return;
  m_glowFX = AssetCacher::Get().InstantiateComponent<Particles>(a_modelData.GlowFXTIDs()[index], m_glowFXParent.Get());
  if (m_glowFX) m_glowFX->emits = true;
}

void MeteorRewardEntry::TutorialDisableCallbacks() {
  for (const Ref<CrystalRewardEntry>& card : m_artifactEntries) {
    if (card) card->del_ShowArtifactDetails.Clear();
  }
}

void MeteorRewardEntry::OnArtifactRevealed() {
  --m_numArtifactsGained;
  if (m_numArtifactsGained <= 0) OnAllArtifactsRevealed.Raise();
}

void MeteorRewardEntry::OnShowArtifactDetails(CrystalRewardEntry* a_view) {
  OnShowArtifactsDetails.Raise(a_view);
}

void MeteorRewardEntry::TurnOffEmission() {
  if (m_glowFX) m_glowFX->emits = false;
}

}  // namespace qorv
