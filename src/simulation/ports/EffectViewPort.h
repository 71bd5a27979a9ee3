// Creates the presentation of combat effects: visual effects, sounds and floating texts. By default there is none.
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

// The start position of an effect that is attached to an instance.
class PositionProvider : public Object {
 public:
  virtual void RefreshStartPosition() = 0;
};

// Shows the floating texts of one instance.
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

  // Creates the effect that matches the type of a_info. Returns null if nothing is shown.
  virtual Ref<CombatEffect> CreateInstance(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);
  virtual void Preload(PresentationEffectInfo& /*a_info*/) {}
  // Returns the start position of effects that are attached to a_instance. May return null.
  virtual Ref<PositionProvider> NewPositionProvider(TargetableInstance& /*a_instance*/) { return nullptr; }
  virtual Ref<FloatTextHelper> NewFloatTextHelper() { return nullptr; }
};

}  // namespace qorv
