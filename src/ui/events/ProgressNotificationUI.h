// Base class of the small banners for progress. ProgressNotificationManager creates them, one at a time. A banner
// slides in, stays for a while and slides out, controlled by its animation.
#pragma once

#include <functional>
#include <string>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "engine/view/Sprite.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;
class Picture;
class Visual;

class ProgressNotificationUI : public Component {
  QORV_TYPE(ProgressNotificationUI, Component)
 public:
  static Event<bool> OnNotificationShown;  // true: shown, false: destroyed

  ProgressNotificationUI();
  ~ProgressNotificationUI() override;

  virtual void Init(const std::string& a_title, const Ref<Sprite>& a_sprite);
  virtual void Init(const std::string& a_title, int32_t a_iconTID);
  virtual void OnFinishIntro();  // called when the banner has slid in; the base class lets it slide out after a while
  void CloseUI();
  const Ref<qorv::Animator>& Animator() const { return m_animator; }

  // Called by animation clips.
  void Animator_FinishIntro() { OnFinishIntro(); }
  void Animator_CloseUI() { CloseUI(); }

  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  // Receives the current value of a running count, and true if its integer part has changed.
  using Counted = std::function<void(float a_value, bool a_isNew)>;

  void SetTitle(const std::string& a_title);
  void SetIcon(int32_t a_iconTID);
  Routine HideAfterDelayCR();
  static Routine CountCR(float a_from, float a_to, float a_seconds, Counted a_onCounted);
  // Set the arguments "AMT" and "TOTAL" of a text, and the fill amount and colour of a bar.
  static void ShowAmount(const Ref<Visual>& a_text, int32_t a_amount, int32_t a_total);
  static void Fill(const Ref<Picture>& a_bar, float a_part);

  // Set by the .tree file.
  Ref<Visual> m_title;
  Ref<Picture> m_icon;
  Ref<qorv::Animator> m_animator;
};

}  // namespace qorv
