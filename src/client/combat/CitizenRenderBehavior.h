// The view of a citizen. In addition to the functions of all units, it supports the animations for life in the town,
// quest prompts and a name tag after deployment.
#pragma once

#include "client/combat/UnitRenderBehavior.h"

namespace qorv {

class CitizenInstance;
class QuestPrompt;

class CitizenRenderBehavior final : public UnitRenderBehavior {
  QORV_TYPE(CitizenRenderBehavior, UnitRenderBehavior)
 public:
  static inline bool BlockQuestPrompt = false;  // set by tutorials to hide quest prompts

  CitizenRenderBehavior();
  ~CitizenRenderBehavior() override;

  CitizenInstance* Citizen() const;
  qorv::QuestPrompt* QuestPrompt() const;
  bool IsShowingQuestPrompt() const override;
  SceneObject* WeaponNode() const { return m_weaponNode.Get(); }
  bool IsMoving() const;

  void OnCombatModeChanged(bool a_combatMode) override;
  void UsedPower(bool a_playAnimation) override;
  void ShowNewQuestPrompt() override;
  void ShowQuestPrompt();
  void HideQuestPrompt() override;
  void OnCitizenRestart(bool a_hasQuest) override;
  void CelebrateTownLevelUp();
  void OnRemovedFromWorld() override;

 private:
  bool NeedsAnimator() const override { return !m_isAnalyzer; }
  std::span<const Enums::UnitStates> SupportedAnimStates() const override;
  void OnStart() override;
  void OnDeath() override;
  Routine ShowNameTagCR();

  // Set by the .tree file.
  bool m_isAnalyzer = false;
  bool m_isDragIcon = false;

  Ref<qorv::QuestPrompt> m_questPrompt;
  Ref<SceneObject> m_weaponNode;
};

}  // namespace qorv
