#include "ui/combat/CombatTimerUI.h"

#include "client/sound/AudioManager.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "ui/base/Screens.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/FightScreens.h"

namespace qorv {

QORV_DESCRIBE(CombatTimerUI) {
  QORV_FIELDS(m_timerText);
}
QORV_DESCRIBE(CombatTimeAddedUI) {
  QORV_FIELDS(m_timeText);
}

static constexpr float c_warningTime = 10;  // seconds
static constexpr float c_countedAloud = 5;

static CombatHUDUI* HUD() {
  return Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
}

void CombatTimerUI::OnFrame() {
  m_updateTimer += Clock::Step();
}

void CombatTimerUI::SetTimer(float a_seconds) {
  if (m_updateTimer < 1) return;
  m_updateTimer = 0;
  LocSettings::Current().FormatWithCombatTime(m_timerText, TimeSpan::FromSeconds(a_seconds));
  AudioManager* audio = AudioManager::Instance();
  if (audio && a_seconds > 0 && a_seconds <= c_countedAloud) audio->Play("COMBAT_Count");
  if (m_waitForFlashing && a_seconds < c_warningTime) {
    m_waitForFlashing = false;
    if (HUD()) HUD()->StartFlashing();
  }
}

void CombatTimerUI::Close() {
  if (HUD()) HUD()->StopFlashing();
  if (UIPrefab* screen = Get<UIPrefab>()) screen->CloseSelf();
}

void CombatTimeAddedUI::SetTime(int32_t a_seconds) {
  UIUtils::SetMadlibArgs(m_timeText, "NUM", a_seconds, true);
}

}  // namespace qorv
