// One meteor in OpenMeteorUI: its fragments and the cards of its artifacts.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CrystalRewardEntry;
class LootRewardInfo;
class MeteorModelData;
class Particles;

class MeteorRewardEntry final : public Component {
  QORV_TYPE(MeteorRewardEntry, Component)
 public:
  MeteorRewardEntry();
  ~MeteorRewardEntry() override;

  static Event<> OnAllArtifactsRevealed;
  static Event<CrystalRewardEntry*> OnShowArtifactsDetails;

  void Init(LootRewardInfo& a_reward, const MeteorModelData& a_modelData);
  int32_t NumRewards() const { return m_numArtifactsGained; }
  int32_t CrystalRewardEntryTID() const { return m_crystalRewardEntryTID; }
  void TutorialDisableCallbacks();  // taps on cards no longer open the details
  void OnArtifactRevealed();
  void OnShowArtifactDetails(CrystalRewardEntry* a_view);
  void TurnOffEmission();

 private:
  void ShowGlow(const MeteorModelData& a_modelData, Enums::RARITY a_rarity);

  // Set by the .tree file.
  int32_t m_crystalRewardEntryTID = 0;
  Ref<SceneObject> m_artifactParent;              // parent of the cards if there are at most two
  std::vector<Ref<SceneObject>> m_bundleParents;  // otherwise one parent per card
  Ref<SceneObject> m_glowFXParent;
  std::vector<Ref<SceneObject>> m_fragmentParents;
  bool m_spawnArtifactEntries = true;

  int32_t m_numArtifactsGained = 0;  // not revealed yet, capped at NUM_FRAGMENTS
  Ref<Particles> m_glowFX;
  std::vector<Ref<CrystalRewardEntry>> m_artifactEntries;
};

}  // namespace qorv
