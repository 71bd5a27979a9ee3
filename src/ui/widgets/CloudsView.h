// Covers the whole screen with clouds and clears it again, for transitions between views.
#pragma once

#include <functional>
#include <vector>

#include "engine/routines/Routine.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class Animator;
class LogSubSystem;

class CloudsView final : public MonoSingleton<CloudsView> {
  QORV_TYPE(CloudsView, MonoSingleton<CloudsView>)
 public:
  using Callback = std::function<void()>;
  static LogSubSystem& SubSys;

  CloudsView();
  ~CloudsView() override;

  // AnimateIn calls a_callback when the screen is covered, AnimateAway when it is clear. With a_startWithCloudsShown,
  // both cover the screen immediately and then clear it.
  void AnimateIn(bool a_startWithCloudsShown, Callback a_callback);
  void AnimateAway(bool a_startWithCloudsShown, Callback a_callback);
  void Clear(bool a_startWithCloudsShown, Callback a_callback) {
    AnimateAway(a_startWithCloudsShown, std::move(a_callback));
  }
  int GetSiblingIndex() const { return m_baseGO ? m_baseGO->Order() : 0; }

  void Animator_OnHideComplete();
  void Animator_OnRevealComplete();

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnStarted() override;

 private:
  Routine CoverCR(bool a_startWithCloudsShown);

  // Set by the .tree file.
  Ref<SceneObject> m_baseGO;
  Ref<Animator> m_animator;

  std::vector<Callback> del_animateInCompleteCallback;
  std::vector<Callback> del_animateOutCompleteCallback;
};

}  // namespace qorv
