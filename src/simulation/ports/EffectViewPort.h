// How the simulation makes what shows its combat effects: visual effects, sounds, and the texts that float over what is
// hit. With none installed there are no such effects.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Port.h"
#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class CombatEffect;
class GameEventParticipant;
class PresentationEffectInfo;
class TargetableInstance;

// Where an effect that is shown on an instance starts.
class PositionProvider : public Object {
 public:
  virtual void RefreshStartPosition() = 0;
};

// The texts that float over one instance.
class FloatTextHelper : public Object {
 public:
  virtual bool IsInitialized() const = 0;
  virtual void Initialize(TargetableInstance& a_owner) = 0;
  virtual void Reset() = 0;
  virtual void CreateTextAtChatNode(const std::string& a_text, int32_t a_fullDamage) = 0;

  static std::string WrapStringInColor(const std::string& a_text, Color a_color);
};

class EffectViewPort : public PortOf<EffectViewPort> {
 public:
  virtual ~EffectViewPort() = default;

  // The effect of the description's kind; none for a kind that shows nothing.
  virtual Ref<CombatEffect> CreateInstance(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);
  virtual void Preload(PresentationEffectInfo& /*a_info*/) {}
  // Without another side and without an effect index.
  virtual Ref<PositionProvider> NewPositionProvider(TargetableInstance& /*a_instance*/) { return nullptr; }
  virtual Ref<FloatTextHelper> NewFloatTextHelper() { return nullptr; }

  static EffectViewPort& None();
};

}  // namespace qorv
