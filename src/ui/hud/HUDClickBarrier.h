// Fills the display behind the open popups while at least one of them wants it, and tells all of them to go when the
// player taps beside them.
#pragma once

#include <vector>

#include "engine/screen/PointerEvents.h"
#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class Animator;
class BlockWorldInteractionBehavior;

class HUDClickBarrier final : public MonoSingleton<HUDClickBarrier>, public PointerClickHandler {
  QORV_TYPE(HUDClickBarrier, MonoSingleton<HUDClickBarrier>)
 public:
  Event<> del_OnScreenHidden;
  Event<> del_OnClicked;  // before the popups hide

  void Register(BlockWorldInteractionBehavior* a_blocker);
  void Unregister(BlockWorldInteractionBehavior* a_blocker);
  bool IsShown() const { return m_shown; }

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnCreated() override;
  void OnPointerClick(PointerData& a_data) override;

 private:
  void Show(bool a_invisible);
  void Hide();

  // Set in the tree.
  Ref<Animator> m_animator;

  std::vector<Ref<BlockWorldInteractionBehavior>> m_blockers;  // each once, in the order of their coming
  bool m_shown = false;
};

// On the shade below a modal screen, which lies over the barrier: a tap on it closes that screen in the same way, if it
// wants to be closed by taps beside it.
class HUDClickBarrierShade final : public Component, public PointerClickHandler {
  QORV_TYPE(HUDClickBarrierShade, Component)
 public:
  void OnPointerClick(PointerData& a_data) override;
};

}  // namespace qorv
