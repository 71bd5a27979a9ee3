#include "ui/base/loading/LoadingProgressUI.h"

#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "net/ClientConfig.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(LoadingProgressUI) {
  type.Implements<ILoadingProgress>();
  QORV_FIELDS(m_BestWithSoundBanner, m_hintTextField, m_LoadingText, m_animator, m_barFill, m_versionLablel,
              m_soundText);
  QORV_METHODS(Animator_OnExitFinished);
}

LoadingProgressUI::LoadingProgressUI() = default;
LoadingProgressUI::~LoadingProgressUI() = default;

void LoadingProgressUI::AnimateIntro() {
  if (m_animator) m_animator->Trigger("tIntro");
}

void LoadingProgressUI::SetSoundBannerActive(bool a_active) {
  if (!m_BestWithSoundBanner || a_active == m_BestWithSoundBanner->Active()) return;
  if (a_active) {
    Start(ShowSoundBannerCR());
  } else {
    m_BestWithSoundBanner->SetActive(false);
  }
}

Routine LoadingProgressUI::ShowSoundBannerCR() {
  co_await While([] { return !ClientConfig::Get().IsInitialized(); });
  if (m_soundText) m_soundText->RefreshText();
  if (m_BestWithSoundBanner) m_BestWithSoundBanner->SetActive(true);
}

void LoadingProgressUI::SetBarFill(float a_fill) {
  if (m_barFill) m_barFill->SetFillAmount(a_fill);
}
void LoadingProgressUI::SetBarFillActive(bool a_active) {
  if (m_barFill) m_barFill->Owner().SetActive(a_active);
}

void LoadingProgressUI::SetHintText(const std::string& a_text) {
  UIUtils::SetPlainText(m_hintTextField, a_text);
}
void LoadingProgressUI::SetLoadingText(const std::string& a_text) {
  UIUtils::SetPlainText(m_LoadingText, a_text);
}
void LoadingProgressUI::SetVersionText(const std::string& a_text) {
  UIUtils::SetPlainText(m_versionLablel, a_text);
}

void LoadingProgressUI::SetVersionTextActive(bool a_active) {
  UIUtils::SetActive(m_versionLablel, a_active);
}

void LoadingProgressUI::ShowHintText() {
  if (!m_hintTextField) return;
  UIUtils::SetActive(m_hintTextField->Owner().Parent(), true);
  ShowAHint();
}
void LoadingProgressUI::ShowAHint() {
  UIUtils::SetPlainText(m_hintTextField, GameSettings::Screens().GetRandomLoadingScreenTip());
}

void LoadingProgressUI::Hide() {
  if (m_animator) m_animator->Trigger("tExit");
}
void LoadingProgressUI::Animator_OnExitFinished() {
  Destroy(&Owner());
}

}  // namespace qorv
