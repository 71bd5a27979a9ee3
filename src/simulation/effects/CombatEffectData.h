// Base class of the data of an effect: source and target, positions, times, and modifiers. A CombatEffectParticipant
// carries these objects. This file also contains the small classes that belong to no other part of the effects.
#pragma once

#include <memory>
#include <vector>

#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

class TargetableInstance;

class CombatEffectData : public ServerShared::EventData {
  QORV_TYPE(CombatEffectData, ServerShared::EventData)
 public:
  // Returns true if the data is also passed to the participants of each single target.
  virtual bool ShouldBeForwarded() const = 0;
};

// The radius of a targeted power's area. Only used for display.
class CombatEffectRadiusAreaData : public CombatEffectData {
  QORV_TYPE(CombatEffectRadiusAreaData, CombatEffectData)
 public:
  CombatEffectRadiusAreaData() = default;
  explicit CombatEffectRadiusAreaData(float a_radius) : Radius(a_radius) {}
  bool ShouldBeForwarded() const override { return true; }

  float Radius = 0;
};

class CombatEffectRectangleAreaData : public CombatEffectData {
  QORV_TYPE(CombatEffectRectangleAreaData, CombatEffectData)
 public:
  CombatEffectRectangleAreaData() = default;
  CombatEffectRectangleAreaData(float a_width, float a_length) : Width(a_width), Length(a_length) {}
  bool ShouldBeForwarded() const override { return true; }

  float Width = 0;
  float Length = 0;
};

// The targets that the current application of results has already hit. Copies of a participant share this object.
class CombatEffectTargetData : public CombatEffectData {
  QORV_TYPE(CombatEffectTargetData, CombatEffectData)
 public:
  CombatEffectTargetData();
  ~CombatEffectTargetData() override;
  bool ShouldBeForwarded() const override { return true; }

  // Presentation effects keep the list that is current when they start.
  using Targets = std::vector<Ref<TargetableInstance>>;
  std::shared_ptr<Targets> m_effectedTargets;  // never null

  std::shared_ptr<Targets> BeginAnew();  // starts a new list and returns the previous one
  void MoveTo(Targets& a_list);          // appends the targets to a_list and clears the own list
};

}  // namespace qorv
