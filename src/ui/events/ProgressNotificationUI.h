// Base of the small banners that tell of progress. ProgressNotificationManager makes them, one at a time; each slides
// in, stays for a while and leaves. Its animation leads it.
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
  static Event<bool> OnNotificationShown;  // false: it is gone

  ProgressNotificationUI();
  ~ProgressNotificationUI() override;

  virtual void Init(const std::string& a_title, const Ref<Sprite>& a_sprite);
  virtual void Init(const std::string& a_title, int32_t a_iconTID);
  virtual void OnFinishIntro();  // it stands; the base lets it leave after a while
  void CloseUI();
  const Ref<qorv::Animator>& Animator() const { return m_animator; }

  // Called by the animation.
  void Animator_FinishIntro() { OnFinishIntro(); }
  void Animator_CloseUI() { CloseUI(); }

  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  // Of a count that runs: the number now, and whether it is another whole one than before.
  using Counted = std::function<void(float a_value, bool a_isNew)>;

  void SetTitle(const std::string& a_title);
  void SetIcon(int32_t a_iconTID);
  Routine LeaveCR();
  static Routine CountCR(float a_from, float a_to, float a_seconds, Counted a_onCounted);
  // "AMT" of "TOTAL", and a bar filled so far.
  static void ShowAmount(const Ref<Visual>& a_text, int32_t a_amount, int32_t a_total);
  static void Fill(const Ref<Picture>& a_bar, float a_part);

  // Set in the tree.
  Ref<Visual> m_title;
  Ref<Picture> m_icon;
  Ref<qorv::Animator> m_animator;
};

}  // namespace qorv
