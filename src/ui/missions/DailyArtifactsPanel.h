// Which of the artifact slots the points of the map drop today. The next day begins at the server's midnight.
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
  // Tables of slots in the content.
  static constexpr const char* DailyArtifactTableNameA = "POISlotDoWA";
  static constexpr const char* DailyArtifactTableNameB = "POISlotDoWB";

  DailyArtifactsPanel();
  ~DailyArtifactsPanel() override;

  void Init();
  void UpdateSlots();
  void Animator_MainAnimationComplete();  // called by the animation

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  // Set in the tree. Lists are by slot.
  std::vector<Ref<SceneObject>> m_artifacts;
  std::vector<Ref<Picture>> m_artifactBGs;
  Ref<Sprite> m_crystalOffBG;
  Ref<Sprite> m_crystalOnBG;
  Ref<Animator> m_mainAnimator;
  std::vector<Ref<Animator>> m_artifactAnimators;
  std::vector<Ref<SceneObject>> m_animFX;

  DateTime m_midnight;
  double m_nextLook = 0;  // at the clock
};

}  // namespace qorv
