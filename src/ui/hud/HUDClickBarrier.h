// Fills the display behind the open popups while at least one of them is registered. When the player taps outside of
// the popups, it closes all of them.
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
  Event<> del_OnClicked;  // raised before the popups close

  void Register(BlockWorldInteractionBehavior* a_blocker);
  void Unregister(BlockWorldInteractionBehavior* a_blocker);
  bool IsShown() const { return m_shown; }

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnCreated() override;
  void OnPointerClick(PointerData& a_data) override;

 private:
  void Show(bool a_invisible);
  void Hide();

  // Set by the .tree file.
  Ref<Animator> m_animator;

  std::vector<Ref<BlockWorldInteractionBehavior>> m_blockers;  // no duplicates, in the order of registration
  bool m_shown = false;
};

// The shade below a modal screen, which covers the barrier. Forwards taps to the barrier if the screen can be closed by
// tapping outside of it.
class HUDClickBarrierShade final : public Component, public PointerClickHandler {
  QORV_TYPE(HUDClickBarrierShade, Component)
 public:
  void OnPointerClick(PointerData& a_data) override;
};

}  // namespace qorv
