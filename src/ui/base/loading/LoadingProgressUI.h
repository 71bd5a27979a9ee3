// Shows the progress of the startup: a bar, the current step, tips, the version, and a banner that recommends playing
// with sound.
#pragma once

#include "assets/ports/StartupPort.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class Label;
class LocalizedText;
class Picture;
class Routine;

class LoadingProgressUI final : public Component, public ILoadingProgress {
  QORV_TYPE(LoadingProgressUI, Component)
 public:
  LoadingProgressUI();
  ~LoadingProgressUI() override;

  void AnimateIntro() override;
  void SetSoundBannerActive(bool a_active) override;
  void SetBarFill(float a_fill) override;
  void SetBarFillActive(bool a_active) override;
  void SetHintText(const std::string& a_text) override;
  void SetLoadingText(const std::string& a_text) override;
  void SetVersionText(const std::string& a_text) override;
  void SetVersionTextActive(bool a_active);
  void ShowHintText();
  void ShowAHint();  // a random tip from QorvUISettings
  void Hide();       // the object is destroyed at the end of the exit animation

  void Animator_OnExitFinished();

 private:
  Routine ShowSoundBannerCR();

  Ref<SceneObject> m_BestWithSoundBanner;
  Ref<Label> m_hintTextField;
  Ref<Label> m_LoadingText;
  Ref<Animator> m_animator;
  Ref<Picture> m_barFill;
  Ref<Label> m_versionLablel;
  Ref<LocalizedText> m_soundText;
};

}  // namespace qorv
