// The animation over UnitDetailsUI when a unit or tower levels up: portrait, old and new level, and the increased
// values. UnitDetailsUI fills it, and ends it when the player taps.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class FadeGroup;
class LocalizationText;
class LocalizedText;
class Picture;
class RarityCollection;
class ScreenRect;
class Visual;

class InspectionUpgradeUI final : public Component {
  QORV_TYPE(InspectionUpgradeUI, Component)
 public:
  static Event<> OnUpgradeScreenComplete;  // raised when the exit animation has ended

  InspectionUpgradeUI();
  ~InspectionUpgradeUI() override;

  void StartLevelUp();
  void FinishLevelUp();
  void ResetTouchTrigger();

  void SetRarity(Enums::RARITY a_rarity);
  void TintRarityGraphics(int32_t a_rarity);
  void SetAnimatorNames(const Ref<LocalizationText>& a_name, const std::string& a_oldLevel,
                        const std::string& a_newLevel);
  void SetUpgradePercentText(const std::string& a_text);
  void SetUpgradeXp(int32_t a_xp);
  void SetBarData(int32_t a_curr, int32_t a_max, float a_fill, Color a_color);
  void ShowPortrait(bool a_show);
  // Moves the number of the gained experience back to its start position. Only the first call does.
  void ResetTownXPLocation(const ScreenRect* a_place);

  const Ref<LocalizedText>& UpgradeXpProvidedText() const { return m_upgradeXpProvidedText; }
  const Ref<ScreenRect>& UpgradeXpProvidedTrans() const { return m_upgradeXpProvidedTrans; }
  const Ref<SceneObject>& UpgradeStatsGridLayoutGroup() const { return m_upgradeStatsGridLayoutGroup; }

  // Called by name from .tree and .graph files.
  void Animator_OnExitComplete();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<RarityCollection> m_rarityCollection;
  Ref<ScreenRect> m_upgradeXpProvidedTrans;
  Ref<FadeGroup> m_upgradeXpProvidedCanvasGroup;
  Ref<LocalizedText> m_upgradeXpProvidedText;
  Ref<Picture> m_upgradeXpProvidedBG;
  Ref<SceneObject> m_upgradeStatsGridLayoutGroup;
  Ref<Visual> m_upgradePercentText;
  Ref<Visual> m_upgradePortraitImage3D;
  std::vector<Ref<Visual>> m_RarityTintItems;
  Ref<ScreenRect> m_newLevelRect;
  Ref<LocalizedText> m_animatorNameText;
  Ref<Visual> m_animatorOldLevelText;
  Ref<Visual> m_animatorNewLevelText;
  Ref<LocalizedText> m_animatorTokensProgressBarText;
  Ref<Picture> m_animatorTokensProgressBarFill;
  Vector2 m_xpProvidedStartPos;  // (0, 0): ResetTownXPLocation() does not move the number
};

}  // namespace qorv
