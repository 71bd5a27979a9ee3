// One meteor on the screen that opens them: its fragments, and the cards of the artifacts that it holds.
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
  void TutorialDisableCallbacks();  // taps on cards then open nothing
  void OnArtifactRevealed();
  void OnShowArtifactDetails(CrystalRewardEntry* a_view);
  void TurnOffEmission();

 private:
  void ShowGlow(const MeteorModelData& a_modelData, Enums::RARITY a_rarity);

  // Set in the tree.
  int32_t m_crystalRewardEntryTID = 0;
  Ref<SceneObject> m_artifactParent;              // of up to two cards
  std::vector<Ref<SceneObject>> m_bundleParents;  // one for each of more
  Ref<SceneObject> m_glowFXParent;
  std::vector<Ref<SceneObject>> m_fragmentParents;
  bool m_spawnArtifactEntries = true;

  int32_t m_numArtifactsGained = 0;  // not revealed yet
  Ref<Particles> m_glowFX;
  std::vector<Ref<CrystalRewardEntry>> m_artifactEntries;
};

}  // namespace qorv
