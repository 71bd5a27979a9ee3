#include "ui/combat/RecoveryTimer.h"

#include <cmath>

#include "client/sound/AudioManager.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/FixedTimer.h"
#include "simulation/ports/ClientPort.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(RecoveryTimer) {
  QORV_FIELDS(m_TimeText, m_warningTime, m_warningSoundGroup, m_flashRate, m_flashColors, m_warningBorder);
}

static constexpr double c_writtenEach = 0.25;  // seconds between updates of the text

RecoveryTimer::RecoveryTimer() = default;
RecoveryTimer::~RecoveryTimer() = default;

void RecoveryTimer::InitDisplay(Ref<FixedTimer> a_timer, Ref<CombatManager> a_combat, bool a_startTimer) {
  m_timer = std::move(a_timer);
  m_combat = std::move(a_combat);
  m_timerStarted = a_startTimer;
  StopFlashing();
  UpdateTimeDisplay();
}

void RecoveryTimer::OnFrame() {
  if (!m_timer || !m_timerStarted) return;
  if (m_combat && m_combat->UpdateCombatTimer()) {
    const double left = m_timer->GetRemainingTime().TotalSeconds();
    if (m_flashing && left > m_warningTime) {
      StopFlashing();
    } else if (!m_flashing && left > 0 && left <= m_warningTime) {
      StartFlashing();
    }
  }
  CommonUpdate();
  if (m_flashing && m_timer->IsComplete()) StopFlashing();
}

void RecoveryTimer::CommonUpdate() {
  UpdateTimeDisplay();
  if (!m_flashing) return;
  m_flashTimer -= Clock::Step();
  if (m_flashTimer > 0 || m_flashColors.empty()) return;
  m_currColorIndex %= m_flashColors.size();
  if (m_TimeText) m_TimeText->SetColor(m_flashColors[m_currColorIndex]);
  m_currColorIndex = (m_currColorIndex + 1) % m_flashColors.size();
  m_flashTimer += m_flashRate;
}

void RecoveryTimer::UpdateTimeDisplay() {
  const LocSettings& texts = LocSettings::Current();
  if (!m_TimeText) return;
  if (!m_combat || !m_combat->UpdateCombatTimer()) {
    texts.FormatWithTime(m_TimeText, 0.0f);
    return;
  }
  const TimeSpan left = m_timer ? m_timer->GetRemainingTime() : TimeSpan();
  if (std::abs((left - m_lastTimeUpdate).TotalSeconds()) <= c_writtenEach) return;
  texts.FormatWithCombatTime(m_TimeText, left);
  m_lastTimeUpdate = left;
}

// While the player scouts, StarsAwarded still contains the stars of the last fight.
bool RecoveryTimer::HasEnoughStars() const {
  return m_combat && m_combat->InCombat() && m_combat->IsVictory();
}

void RecoveryTimer::StartFlashing() {
  if (!m_timerEnabled) return;
  m_flashing = true;
  UIUtils::SetActive(m_warningBorder, true);
  if (m_warningSoundGroup.empty() || HasEnoughStars()) return;
  if (AudioManager* audio = AudioManager::Instance()) audio->Play(this, m_warningSoundGroup);
}

void RecoveryTimer::StopFlashing() {
  m_flashing = false;
  UIUtils::SetActive(m_warningBorder, false);
  if (m_TimeText && !m_flashColors.empty()) m_TimeText->SetColor(m_flashColors.back());
  if (!m_warningSoundGroup.empty() && AudioManager::HasInstance()) {
    AudioManager::Instance()->Stop(&Owner(), m_warningSoundGroup, 0);
  }
}

void RecoveryTimer::ForceComplete() {
  if (m_timer) m_timer->ForceComplete();
  StopFlashing();
}

void RecoveryTimer::EnableTimer(bool a_enable) {
  if (!a_enable) {
    UIUtils::SetText(m_TimeText, LocSettings::Current().Nothing());
    m_lastTimeUpdate = {};  // otherwise UpdateTimeDisplay would not write the same time again
  }
  UIUtils::SetEnabled(m_TimeText, a_enable);
  m_timerEnabled = a_enable;
}

void RecoveryTimer::OnDisabled() {
  ForceComplete();
  EnableTimer(true);  // for the next fight
}

}  // namespace qorv
