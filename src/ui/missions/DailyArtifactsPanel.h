// Shows which artifact slots today's points of interest drop. A new day begins at midnight, server time.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class Animator;
class Picture;
class Sprite;

class DailyArtifactsPanel final : public Component {
  QORV_TYPE(DailyArtifactsPanel, Component)
 public:
  // Names of the slot tables in the content.
  static constexpr const char* DailyArtifactTableNameA = "POISlotDoWA";
  static constexpr const char* DailyArtifactTableNameB = "POISlotDoWB";

  DailyArtifactsPanel();
  ~DailyArtifactsPanel() override;

  void Init();
  void UpdateSlots();
  void Animator_MainAnimationComplete();  // called by an animation clip

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void PlayArtifacts();

  // Set by the .tree file. The lists are by slot.
  std::vector<Ref<SceneObject>> m_artifacts;
  std::vector<Ref<Picture>> m_artifactBGs;
  Ref<Sprite> m_crystalOffBG;
  Ref<Sprite> m_crystalOnBG;
  Ref<Animator> m_mainAnimator;
  std::vector<Ref<Animator>> m_artifactAnimators;
  std::vector<Ref<SceneObject>> m_animFX;

  DateTime m_midnight;
  double m_nextLook = 0;  // time of the next check for a new day, from Clock::Game()
};

}  // namespace qorv
