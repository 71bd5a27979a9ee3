#include "ui/combat/CombatHUDEnergyBar.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(CombatHUDEnergyBarSegment) {
  QORV_FIELDS(m_fillMask, m_animator);
}
QORV_DESCRIBE(CombatHUDEnergyBar) {
  QORV_FIELDS(m_mainAnimator, m_gooCostPreviewRect, m_gooCostPreviewDelta, m_remainingEnergyText,
              m_remainingEnergyAnimator, m_segementTID, m_segementAnchor);
}

static const NameHash c_pulse = "Pulse";
static const NameHash c_energyFull = "EnergyFull";
static const NameHash c_filled = CombatHUDEnergyBarSegment::FILLED_BOOL_NAME;
static constexpr float c_startSeconds = 4.2f;
static constexpr float c_startBelow = 2.5f;  // the animation starts this much below the final energy

static LogSubSystem& s_energyBarLog = LogSubSystem::Create("CombatHUDEnergyBar", LogLevel::All);

void CombatHUDEnergyBarSegment::UpdateFillAmount(float a_level, bool a_energyFull, bool a_pulse) {
  if (a_level >= 1 && a_pulse && m_lastFillVal < 1) UIUtils::SetTrigger(m_animator, c_pulse);
  if (m_fillMask) m_fillMask->SetFillAmount(a_level);
  m_lastFillVal = a_level;
  UIUtils::SetBool(m_animator, c_filled, a_level >= 1);
  if (a_energyFull != m_energyFull) {
    m_energyFull = a_energyFull;
    UIUtils::SetBool(m_animator, c_energyFull, a_energyFull);
  }
}

void CombatHUDEnergyBar::Initialize() {
  GenerateSegments();
  SetEnergyValue(0, 0, true);  // otherwise the number of the last fight would remain
  SetGooCostPreview(0);
}

void CombatHUDEnergyBar::GenerateSegments() {
  for (const auto& segment : segments) {
    if (segment) Destroy(&segment->Owner());
  }
  segments.assign(c_segmentCount, nullptr);
  AssetCacher& cacher = AssetCacher::Get();
  for (auto& segment : segments) {
    segment = cacher.InstantiateComponent<CombatHUDEnergyBarSegment>(m_segementTID, m_segementAnchor.Get());
    if (!segment)
      log::Final(s_energyBarLog.Error() + "Cannot create an energy bar segment from template " + m_segementTID);
  }
}

void CombatHUDEnergyBar::SetGooCostPreview(int32_t a_cost) {
  if (!m_gooCostPreviewRect) return;
  float width = 0;
  if (a_cost != 0 && !segments.empty()) {
    const auto& last = segments[std::min(static_cast<size_t>(std::max(a_cost, 0)), segments.size() - 1)];
    if (segments.front() && last) {
      const float way = last->Owner().LocalPosition().x - segments.front()->Owner().LocalPosition().x;
      width = way + m_gooCostPreviewDelta;
    }
  }
  m_gooCostPreviewRect->SetSize(Axis::Horizontal, width);
  UIUtils::SetActive(m_gooCostPreviewRect, width > 0);
}

void CombatHUDEnergyBar::InitEnergyValue(int32_t a_energy, float a_fraction) {
  if (Owner().Active()) m_initEnergyCR = Start(InitAnimationCR(a_energy, a_fraction, c_startSeconds));
}

Routine CombatHUDEnergyBar::InitAnimationCR(int32_t a_finalEnergy, float a_finalFraction, float a_seconds) {
  const double start = Clock::Real();
  m_finalEnergy = static_cast<float>(a_finalEnergy) + a_finalFraction;
  const float from = m_finalEnergy - c_startBelow;
  for (;;) {
    const auto passed = static_cast<float>(Clock::Real() - start);
    if (passed >= a_seconds) co_return;
    const float level = from + (m_finalEnergy - from) * std::clamp(passed / a_seconds, 0.0f, 1.0f);
    const auto whole = static_cast<int32_t>(level);
    SetEnergyValue(whole, level - static_cast<float>(whole), false);
    co_await NextFrame();
  }
}

void CombatHUDEnergyBar::SetEnergyValue(int32_t a_energy, float a_fraction, bool a_clearCR) {
  if (a_clearCR && m_initEnergyCR) {
    m_initEnergyCR.Stop();
    m_initEnergyCR = {};
  }
  if (a_energy > m_energyCurrent) UIUtils::SetTrigger(m_remainingEnergyAnimator, c_pulse);
  if (a_energy != m_energyCurrent) {
    m_energyCurrent = a_energy;
    if (m_remainingEnergyText) m_remainingEnergyText->SetText(std::to_string(a_energy));
  }
  if (segments.empty()) return;

  const auto count = static_cast<int32_t>(segments.size());
  const bool isFull = count == a_energy;
  UIUtils::SetBool(m_mainAnimator, c_energyFull, isFull);
  for (int32_t i = 0; i < count; ++i) {
    const auto& segment = segments[static_cast<size_t>(i)];
    if (!segment) continue;
    segment->Owner().SetActive(true);
    segment->UpdateFillAmount(static_cast<float>(a_energy - i) + a_fraction, isFull, i < count - 1);
  }
}

int32_t CombatHUDEnergyBar::GetEnergyValue() {
  if (m_initEnergyCR) SetEnergyValue(static_cast<int32_t>(m_finalEnergy), 0, true);
  return m_energyCurrent;
}

}  // namespace qorv
