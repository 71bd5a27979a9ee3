// Celebrates the level-up of a unit or tower over its details: portrait, old and new level, and the values that have
// grown. The details fill it, and leave it when the player taps.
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
  static Event<> OnUpgradeScreenComplete;  // it has faded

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
  // The figure goes back to where it started, once.
  void ResetTownXPLocation(const ScreenRect* a_place);

  const Ref<LocalizedText>& UpgradeXpProvidedText() const { return m_upgradeXpProvidedText; }
  const Ref<ScreenRect>& UpgradeXpProvidedTrans() const { return m_upgradeXpProvidedTrans; }
  const Ref<SceneObject>& UpgradeStatsGridLayoutGroup() const { return m_upgradeStatsGridLayoutGroup; }

  // Called by name.
  void Animator_OnExitComplete();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Set in the tree.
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
  Vector2 m_xpProvidedStartPos;  // 0, 0: it stays where it is
};

}  // namespace qorv
