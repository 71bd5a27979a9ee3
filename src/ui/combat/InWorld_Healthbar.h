// The health bar of a unit or building in a fight. It follows its object on the screen. The view of the unit or
// building opens it through UIManager and reports each change. The bar appears with the first damage. For towers and
// star buildings, it also displays the number.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class FadeGroup;
class Label;
class LevelUpPlateUI;
class Picture;
class ScreenRect;

enum class HealthBarType : int32_t { FriendlyUnit, FodderBuilding, Tower, StarBuilding, EnemyUnit };
QORV_ENUM(HealthBarType)

struct HealthBarData {
  QORV_STRUCT(HealthBarData)
  HealthBarType Type() const { return m_type; }
  int32_t FontSize() const { return m_fontSize; }
  Color FillColor() const { return m_fillColor; }
  Vector2 Size() const { return m_size; }

  HealthBarType m_type = HealthBarType::FriendlyUnit;
  int32_t m_fontSize = 24;
  Color m_fillColor{1, 1, 1, 1};
  Vector2 m_size{60, 8};
};

class InWorld_Healthbar final : public Component {
  QORV_TYPE(InWorld_Healthbar, Component)
 public:
  static constexpr float FADE_TIME = 2;  // seconds before it fades

  InWorld_Healthbar();
  ~InWorld_Healthbar() override;

  // No level is displayed if a_level is -1.
  void ShowHealthBar(SceneObject* a_follow, HealthBarType a_type, int32_t a_level, Enums::RARITY a_rarity);
  // Fill levels are between 0 and 1. SetFill() animates the change within a second.
  void SetFill(float a_fill, int32_t a_remainingHP);
  void SetFillDirect(float a_fill, int32_t a_remainingHP);
  void SetFillDirectThenFade(float a_fill, int32_t a_remainingHP);
  void SetShieldFill(float a_fill);
  void HideUI(bool a_instant);
  void SetAnimIdle();
  void EnableContainerObject(bool a_enable);
  bool CanShowHPText() const;
  void CloseUI();
  void Animator_OnFinishHide() { CloseUI(); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  void ShowHealthChange(float a_fill, int32_t a_remainingHP);
  void Reveal();
  void Run();
  void Fade();

  float m_initialFill = 1;
  Ref<Picture> m_barImage;
  Ref<ScreenRect> m_hpBarTrans;
  Ref<ScreenRect> m_shieldBarTrans;
  Ref<Picture> m_shieldFillbar;
  float m_shieldHeight = 4;
  Ref<Label> m_hpRemainingText;
  Ref<LevelUpPlateUI> m_levelUI;
  Ref<FadeGroup> m_CanvasGroup;
  Ref<SceneObject> m_starIconObject;
  Vector2 m_initialStarPosition{0, 6};
  Ref<ScreenRect> m_containerTransform;
  Ref<Animator> m_animator;
  std::vector<HealthBarData> m_healthBarTypes;

  HealthBarType m_type = HealthBarType::FriendlyUnit;
  Ref<SceneObject> m_followTransform;
  float m_desiredFillAmount = 1;
  float m_currentFillAmount = 1;
  float m_startFillAmount = 1;
  float m_changeInValue = 0;
  float m_totalTime = 0;
  float m_duration = 1;
  bool m_goingDown = false;
  bool m_playedRevealAnim = false;
  bool m_shouldFade = false;
  float m_timeUntilFade = 0;
};

}  // namespace qorv
