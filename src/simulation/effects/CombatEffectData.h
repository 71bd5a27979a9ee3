// One record of what an effect knows: its source and target, positions, times, modifiers. A participant carries them
// (CombatEffectParticipant). The small ones that belong to no other part of the effects are here too.
#pragma once

#include <memory>
#include <vector>

#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

class TargetableInstance;

class CombatEffectData : public ServerShared::EventData {
  QORV_TYPE(CombatEffectData, ServerShared::EventData)
 public:
  // Whether it is handed on to the participants of an effect's single targets.
  virtual bool ShouldBeForwarded() const = 0;
};

// The size of a targeted power's area. It is only shown.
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

// Whom the present application of results has reached already. Copies of a participant share it.
class CombatEffectTargetData : public CombatEffectData {
  QORV_TYPE(CombatEffectTargetData, CombatEffectData)
 public:
  CombatEffectTargetData();
  ~CombatEffectTargetData() override;
  bool ShouldBeForwarded() const override { return true; }

  // Whoever shows the hits keeps the list that is here when he begins.
  using Targets = std::vector<Ref<TargetableInstance>>;
  std::shared_ptr<Targets> m_effectedTargets;  // never none

  std::shared_ptr<Targets> BeginAnew();  // gives the list of before
  void MoveTo(Targets& a_list);          // to its end; all may be reached again
};

}  // namespace qorv
