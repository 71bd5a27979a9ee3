// Creates the visual effects for the combat effects of the simulation.
#pragma once

#include "simulation/ports/EffectViewPort.h"

namespace qorv {

class EffectViews final : public EffectViewPort {
 public:
  Ref<CombatEffect> CreateInstance(PresentationEffectInfo& a_info, GameEventParticipant& a_participant) override;
  void Preload(PresentationEffectInfo& a_info) override;
  Ref<PositionProvider> NewPositionProvider(TargetableInstance& a_instance) override;
  Ref<FloatTextHelper> NewFloatTextHelper() override;
};

}  // namespace qorv
