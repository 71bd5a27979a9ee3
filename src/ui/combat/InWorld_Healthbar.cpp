#include "ui/combat/InWorld_Healthbar.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Log.h"
#include "foundation/math/MathUtility.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/InWorldPlace.h"
#include "ui/combat/InWorld_Level.h"

namespace qorv {

QORV_DESCRIBE_ENUM(HealthBarType) {
  QORV_MEMBERS(HealthBarType, FriendlyUnit, FodderBuilding, Tower, StarBuilding, EnemyUnit);
}
QORV_DESCRIBE_STRUCT(HealthBarData) {
  QORV_FIELDS(m_type, m_fontSize, m_fillColor, m_size);
}
QORV_DESCRIBE(InWorld_Healthbar) {
  QORV_FIELDS(m_initialFill, m_barImage, m_hpBarTrans, m_shieldBarTrans, m_shieldFillbar, m_shieldHeight,
              m_hpRemainingText, m_levelUI, m_CanvasGroup, m_starIconObject, m_initialStarPosition,
              m_containerTransform, m_animator, m_healthBarTypes);
  type.Method("Animator_OnFinishHide", &Self::Animator_OnFinishHide).With(New<AwaitedCall>());
}

static const NameHash c_reveal = "tReveal";
static const NameHash c_damage = "tDamage";
static const NameHash c_hide = "tHide";
static const NameHash c_idle = "tIdle";
static constexpr float c_fadeRate = 0.03f;  // opacity per frame

static LogSubSystem& s_healthbarLog = LogSubSystem::Create("InWorld_Healthbar", LogLevel::All);

InWorld_Healthbar::InWorld_Healthbar() = default;
InWorld_Healthbar::~InWorld_Healthbar() = default;

void InWorld_Healthbar::OnEnabled() {
  m_duration = 1;
  m_shouldFade = false;
  m_timeUntilFade = 0;
  m_desiredFillAmount = m_currentFillAmount = m_initialFill;
  if (m_barImage) m_barImage->SetFillAmount(1);
  if (m_CanvasGroup) m_CanvasGroup->SetOpacity(1);
  if (m_starIconObject) {
    m_starIconObject->SetLocalPosition({m_initialStarPosition.x, m_initialStarPosition.y, 0});
  }
}

void InWorld_Healthbar::OnDisabled() {
  m_shouldFade = false;
  m_playedRevealAnim = false;
  m_timeUntilFade = 0;
  for (const NameHash trigger : {c_hide, c_damage, c_reveal}) UIUtils::ResetTrigger(m_animator, trigger);
}

void InWorld_Healthbar::ShowHealthBar(SceneObject* a_follow, HealthBarType a_type, int32_t a_level,
                                      Enums::RARITY a_rarity) {
  m_followTransform = a_follow;
  m_type = a_type;
  const auto data = std::find_if(m_healthBarTypes.begin(), m_healthBarTypes.end(),
                                 [a_type](const HealthBarData& a_data) { return a_data.m_type == a_type; });
  const bool hasData = data != m_healthBarTypes.end();
  if (!hasData) log::Final(s_healthbarLog.Error() + "No health bar is defined for type " + int32_t(a_type) + ".");

  UIUtils::SetActive(m_shieldBarTrans, false);
  if (hasData && m_barImage) m_barImage->SetColor(data->m_fillColor);

  const bool isStarBuilding = a_type == HealthBarType::StarBuilding;
  UIUtils::SetActive(m_starIconObject, isStarBuilding);
  if (!isStarBuilding) Reveal();
  EnableContainerObject(!isStarBuilding);
  UIUtils::SetActive(m_hpRemainingText, CanShowHPText());

  if (hasData) {
    if (m_hpBarTrans) {
      m_hpBarTrans->SetSize(Axis::Horizontal, data->m_size.x);
      m_hpBarTrans->SetSize(Axis::Vertical, data->m_size.y);
    }
    if (m_shieldBarTrans) {
      m_shieldBarTrans->SetSize(Axis::Horizontal, data->m_size.x);
      m_shieldBarTrans->SetSize(Axis::Vertical, m_shieldHeight);
    }
    if (m_hpRemainingText) m_hpRemainingText->SetSize(float(data->m_fontSize));
  }

  UIUtils::SetActive(m_levelUI, a_level != -1);
  if (m_levelUI && a_level != -1) m_levelUI->SetLevelDisplay(a_level, a_rarity);

  if (CanShowHPText()) Owner().MoveLast();
}

bool InWorld_Healthbar::CanShowHPText() const {
  return m_type == HealthBarType::Tower || m_type == HealthBarType::StarBuilding;
}

void InWorld_Healthbar::EnableContainerObject(bool a_enable) {
  UIUtils::SetActive(m_containerTransform, a_enable);
}

void InWorld_Healthbar::Reveal() {
  if (m_playedRevealAnim) return;
  m_playedRevealAnim = true;
  UIUtils::SetTrigger(m_animator, c_reveal);
}

void InWorld_Healthbar::ShowHealthChange(float a_fill, int32_t a_remainingHP) {
  if (CanShowHPText() && m_hpRemainingText) m_hpRemainingText->SetText(std::to_string(std::max(0, a_remainingHP)));
  if (a_fill < 1) {
    EnableContainerObject(true);
    Reveal();
  }
  UIUtils::SetTrigger(m_animator, c_damage);
}

void InWorld_Healthbar::SetFill(float a_fill, int32_t a_remainingHP) {
  ShowHealthChange(a_fill, a_remainingHP);
  if (a_fill == m_desiredFillAmount) return;
  m_startFillAmount = m_currentFillAmount;
  m_totalTime = 0;
  m_changeInValue = a_fill - m_currentFillAmount;
  m_goingDown = m_changeInValue < 0;
  m_desiredFillAmount = a_fill;
}

void InWorld_Healthbar::SetFillDirect(float a_fill, int32_t a_remainingHP) {
  ShowHealthChange(a_fill, a_remainingHP);
  m_desiredFillAmount = m_currentFillAmount = a_fill;
}

void InWorld_Healthbar::SetFillDirectThenFade(float a_fill, int32_t a_remainingHP) {
  SetFillDirect(a_fill, a_remainingHP);
  EnableContainerObject(a_fill < 1);
  m_shouldFade = m_CanvasGroup != nullptr;
  if (m_CanvasGroup) m_CanvasGroup->SetOpacity(1);
  m_timeUntilFade = FADE_TIME;
}

void InWorld_Healthbar::SetShieldFill(float a_fill) {
  UIUtils::SetActive(m_shieldBarTrans, a_fill > 0);
  if (a_fill > 0 && m_shieldFillbar) m_shieldFillbar->SetFillAmount(std::min(a_fill, 1.0f));
}

void InWorld_Healthbar::HideUI(bool a_instant) {
  if (a_instant) {
    CloseUI();
  } else {
    UIUtils::SetTrigger(m_animator, c_hide);
  }
}

void InWorld_Healthbar::SetAnimIdle() {
  UIUtils::SetTrigger(m_animator, c_idle);
}

void InWorld_Healthbar::CloseUI() {
  if (UIManager::HasInstance()) UIManager::Instance()->CloseUI(this);
}

void InWorld_Healthbar::OnLateFrame() {
  Run();
  if (m_barImage) m_barImage->SetFillAmount(m_currentFillAmount);
  if (m_shouldFade) Fade();
  if (m_followTransform) {
    PlaceOnCanvas(Owner(), m_followTransform->Position());
  } else {
    UIUtils::SetTrigger(m_animator, c_hide);  // the bar closes at the end of this animation
  }
}

void InWorld_Healthbar::Run() {
  const bool isPast =
      m_goingDown ? m_currentFillAmount < m_desiredFillAmount : m_currentFillAmount > m_desiredFillAmount;
  if (isPast) m_currentFillAmount = m_desiredFillAmount;
  if (m_currentFillAmount == m_desiredFillAmount) return;
  m_totalTime += Clock::Step();
  const float fill = MathUtility::EaseInOutCubic(m_totalTime, m_startFillAmount, m_changeInValue, m_duration);
  m_currentFillAmount = m_totalTime >= m_duration ? m_desiredFillAmount : std::clamp(fill, 0.0f, 1.0f);
}

void InWorld_Healthbar::Fade() {
  m_timeUntilFade -= Clock::Step();
  if (m_timeUntilFade > 0) return;
  const float opacity = m_CanvasGroup->Opacity() - c_fadeRate;
  m_CanvasGroup->SetOpacity(opacity > 0 ? opacity : 1);
  if (opacity <= 0) Owner().SetActive(false);
}

}  // namespace qorv
