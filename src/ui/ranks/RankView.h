// One rank of RankIncreasedUI: icon, title and victory points. The states of the animator determine which points are
// filled.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class LocalizedText;
class PvPBandTemplate;

class RankView final : public Component {
  QORV_TYPE(RankView, Component)
 public:
  static constexpr int32_t c_pips = 5;

  RankView();
  ~RankView() override;

  void Init(PvPBandTemplate& a_bandTemplate);
  const Ref<Animator>& animator() const { return m_animator; }

  void AllowLeveling(bool a_allow);
  void WaitForClick(bool a_wait);
  void ShowTitle(bool a_show);
  void ShowFlavorText(bool a_show);
  void AnimateIcon(bool a_animate);
  void AnimateBG(bool a_animate);
  void PulsePips(bool a_pulse);
  void HidePips();

  // Can be called by animations.
  void PulsePip(int32_t a_level);
  void Animator_HideSelf() { Owner().SetActive(false); }
  void Animator_AdjustVictoryPointsLeft(int32_t a_delta);

  void OnEnabled() override;

 private:
  std::vector<Animator*> PipAnimators() const;

  // Set by the .tree file.
  Ref<SceneObject> m_TitleGO;
  Ref<LocalizedText> m_TitleText;
  Ref<LocalizedText> m_flavorText;
  Ref<Animator> m_animator;
  Ref<Animator> m_iconAnimator;  // may be null
  std::vector<Ref<SceneObject>> m_particleEffectGOs;
  Ref<SceneObject> m_levelPips;

  Ref<PvPBandTemplate> m_bandTemplate;
  bool m_allowLeveling = true;
};

}  // namespace qorv
