#include "ui/events/ProgressNotificationUI.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/screen/Picture.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/events/ProgressNotificationManager.h"

namespace qorv {

QORV_DESCRIBE(ProgressNotificationUI) {
  QORV_FIELDS(m_title, m_icon, m_animator);
  QORV_METHODS(Animator_FinishIntro, Animator_CloseUI);
}

Event<bool> ProgressNotificationUI::OnNotificationShown;

ProgressNotificationUI::ProgressNotificationUI() = default;
ProgressNotificationUI::~ProgressNotificationUI() = default;

void ProgressNotificationUI::Init(const std::string& a_title, const Ref<Sprite>& a_sprite) {
  SetTitle(a_title);
  if (m_icon) m_icon->SetSprite(a_sprite);
}

void ProgressNotificationUI::Init(const std::string& a_title, int32_t a_iconTID) {
  SetTitle(a_title);
  SetIcon(a_iconTID);
}

void ProgressNotificationUI::SetTitle(const std::string& a_title) {
  UIUtils::SetMadlibArgs(m_title, LocSettings::GENERIC_MESSAGE_MADLIB, Value(a_title), true);
}

void ProgressNotificationUI::SetIcon(int32_t a_iconTID) {
  SpriteDisplayData::UpdateImage(m_icon, a_iconTID);
}

void ProgressNotificationUI::CloseUI() {
  Destroy(&Owner());
}

void ProgressNotificationUI::OnStarted() {
  OnNotificationShown.Raise(true);
  UIUtils::SetBool(m_animator, "bShow", true);
}

void ProgressNotificationUI::OnDestroyed() {
  OnNotificationShown.Raise(false);
}

void ProgressNotificationUI::OnFinishIntro() {
  Start(HideAfterDelayCR());
}

Routine ProgressNotificationUI::HideAfterDelayCR() {
  const ProgressNotificationManager* notices = ProgressNotificationManager::Instance();
  co_await Seconds(notices ? notices->TimeToIdleNotification() : 0);
  UIUtils::SetBool(m_animator, "bShow", false);
}

Routine ProgressNotificationUI::CountCR(float a_from, float a_to, float a_seconds, Counted a_onCounted) {
  int32_t shown = 0;
  for (float elapsed = 0; elapsed <= a_seconds; elapsed += Clock::Step()) {
    const float value = a_seconds > 0 ? a_from + (a_to - a_from) * elapsed / a_seconds : a_to;
    const auto whole = static_cast<int32_t>(value);
    a_onCounted(value, elapsed == 0 || whole != shown);
    shown = whole;
    co_await NextFrame();
  }
}

void ProgressNotificationUI::ShowAmount(const Ref<Visual>& a_text, int32_t a_amount, int32_t a_total) {
  UIUtils::SetMadlibArgs(a_text, "AMT", Value(a_amount), false);
  UIUtils::SetMadlibArgs(a_text, "TOTAL", Value(a_total), true);
}

void ProgressNotificationUI::Fill(const Ref<Picture>& a_bar, float a_part) {
  if (!a_bar) return;
  a_bar->SetFillAmount(a_part);
  const QorvUISettings& screens = GameSettings::Screens();
  a_bar->SetColor(Color(a_part >= 1 ? screens.XPBarMaxedColor() : screens.XPBarNormalColor()));
}

}  // namespace qorv
